import { EventNames, type EventName } from './eventNames'
import type { Flow, FlowStep, StepParams } from './types'

const signIn = { phoneNumber: '', password: '', regcode: '' }
const tenants = { oneTenantFlag: false, noTenantFlag: false }
const car: StepParams = { carState: '', carStateShow: '' }
const account = { phoneNumber: '', password: '' }

/** Steps that make the client ready once the user is known. */
const openAsUser = flow(
  EventNames.eFetchAuthInfo,
  EventNames.eCreateBottomsByRoles,
  EventNames.eFetchMsgForBoxBadge,
  EventNames.eGetBaseInfo_PourWay,
  EventNames.eGetBaseInfo_Params,
  EventNames.eSelectPageByRole,
  EventNames.eInitJPush,
  EventNames.eSetJPushAlias,
  EventNames.eSetJPushTags,
  EventNames.eSetRecieveNotificationInAndroidCallback,
  EventNames.eSetRecieveMessageInAndroidCallback,
  EventNames.eSetTimer,
  // Without one of the tokens, the flow ends.
  EventNames.eInitTinode,
  EventNames.eFetchFSToken,
  EventNames.eFetchTTSToken,
)
const openAsAccount = flow(
  EventNames.eCreateBottomsByAccount,
  EventNames.eSelectPageByAccount,
  EventNames.eInitJPush,
  EventNames.eSetJPushAlias,
  EventNames.eSetJPushTags,
  EventNames.eSetRecieveNotificationInAndroidCallback,
  EventNames.eSetRecieveMessageInAndroidCallback,
)

/** The flows that screens start, by the kind of user they were first made for. */
export const FlowTable = {
  common: {
    loginDebugModeByPwdAndJudgeTenant: [
      step(EventNames.eLoginDebugModeByPwd, signIn),
      step(EventNames.eJudgeTenant, { ...signIn, ...tenants }),
    ],
    loginByPwdAndJudgeTenant: [
      step(EventNames.eLoginByPwd, signIn),
      step(EventNames.eJudgeTenant, { ...signIn, ...tenants }),
    ],
    loginByRegAndJudgeTenant: [
      step(EventNames.eLoginByReg, signIn),
      step(EventNames.eJudgeTenant, { ...signIn, ...tenants }),
    ],
    funcListChangeTenant: [step(EventNames.eChangeTenant, { tid: '', ...signIn })],
    initAfterLogin: [step(EventNames.eCheckAPKUpdate), ...openAsUser],
    initAfterAccountLogin: openAsAccount,
    refreshAccountToken: [step(EventNames.eRefreshToken, { tid: '' }), ...openAsAccount],
    refreshToken: [
      step(EventNames.eRefreshToken, { tid: '' }),
      step(EventNames.eCheckAPKUpdate),
      step(EventNames.eCheckCHCPUpdate),
      ...openAsUser,
    ],
    refreshChangeRoleGroup: flow(
      EventNames.eCreateBottomsByRoles,
      EventNames.eFetchMsgForBoxBadge,
      EventNames.eSelectPageByRole,
    ),
    sendReport: flow(EventNames.eSendReport),
    sendReportWithImages: flow(EventNames.ePutFSList, EventNames.eSendReport),
    sendReportReturn: flow(EventNames.eSendReportReturn, EventNames.eRouterBack),
    cancelReport: [step(EventNames.eCancelReport, { isHandleResult: false })],
    logout: flow(EventNames.eLogout, EventNames.eDeleteJPushAlias, EventNames.eLogoutTinode),
    fetchCustomerProjects: flow(
      EventNames.eBeginGetCustomerProjects,
      EventNames.eFetchCustomerManagerProject,
      EventNames.eFetchCustomerWorkerProject,
      EventNames.eFinishGetCustomerProjects,
    ),
  },

  construction_manager: {
    fetchOrderInfo: flow(EventNames.eFetchOrderInfoByOID, EventNames.eFetchProjectByOID),
    createOrderSchedule: flow(EventNames.eCreateOrderSchedule),
    createOrderSequences: flow(EventNames.eCreateOrderSequences),
    modifyOrder: flow(EventNames.eModifyOrder, EventNames.eRouterBack),
    modifyOrderSequences: flow(EventNames.eModifyOrderSequences, EventNames.eRouterBack),
    modifyOrderForCustomer: flow(EventNames.eModifyOrderForCustomer, EventNames.eRouterBack),
    modifyOrderSequencesForCustomer: flow(EventNames.eModifyOrderSequencesForCustomer, EventNames.eRouterBack),
    createAndModifyOrderSequences: flow(
      EventNames.eCreateOrderSequences,
      EventNames.eFetchOrderSequences,
      EventNames.eModifyOrderSequences,
      EventNames.eRouterBack,
    ),
    fetchOrderSequences: flow(EventNames.eFetchOrderSequences, EventNames.eFetchOrderInfoListByOIDs),
    alterOrder: flow(EventNames.eAlterOrder, EventNames.eRouterBack),
    terminateOrder: flow(EventNames.eCustomerTerminateOrder, EventNames.eFetchOrderInfoByOID, EventNames.eRouterBack),
    fetchAlterHistory: flow(EventNames.eFetchAlterHistory),
    appendAlterHistory: flow(EventNames.eAppendAlterHistory),
    cancelOrderAlterForRefreshAlterHistroy: flow(EventNames.eCancelOrderAlter),
    cancelOrderAlterForRefreshMsg: flow(EventNames.eCancelOrderAlter, EventNames.eRefreshMessageByOID),
    sendAppointmentConfirm: flow(
      EventNames.ePutFSList,
      EventNames.eSendAppointmentConfirm,
      EventNames.eRefreshMessageByOID,
    ),
  },

  mixer_drivers: {
    fetchWaybillInfo: [
      step(EventNames.eFetchWaybillInfo, account),
      step(EventNames.eFetchOrderInfoByOID, account),
      step(EventNames.eFetchProjectByOID, account),
    ],
    refreshWaybillByOID: flow(EventNames.eRefreshWaybillByOID),
    driverPauseFuncList: [step(EventNames.eDriverPause, car)],
    driverStandbyFuncList: [step(EventNames.eDriverStandby, car)],
    fetchDriverFocuseMixerInfoFuncList: [step(EventNames.eFetchDriverFocuseMixerInfo, car)],
    driverOnDutyFuncList: [step(EventNames.eDriverOnDuty, car)],
    driverOffDutyFuncList: [step(EventNames.eDriverOffDuty, car)],
  },

  salesman: {
    terminateOrder: flow(EventNames.eSalesmanTerminateOrder, EventNames.eFetchOrderInfoByOID, EventNames.eRouterBack),
    modifyApprovedOrderForSale: flow(EventNames.eModifyApprovedOrderForSale, EventNames.eRouterBack),
    modifyApprovedOrderSequencesForSale: flow(EventNames.eModifyApprovedOrderSequencesForSale, EventNames.eRouterBack),
    modifyAndApproveOrderForSale: flow(EventNames.eModifyAndApproveOrderForSale, EventNames.eRouterBack),
    modifyAndApproveOrderSequencesForSale: flow(
      EventNames.eModifyAndApproveOrderSequencesForSale,
      EventNames.eRouterBack,
    ),
  },
} as const satisfies Record<string, Record<string, Readonly<Flow>>>

function flow<Name extends EventName>(...names: Name[]): readonly FlowStep<Name>[] {
  return names.map((name) => step(name))
}

function step<Name extends EventName>(name: Name, params: StepParams = {}): FlowStep<Name> {
  return { id: name, funcName: name, params, setParams: null }
}
