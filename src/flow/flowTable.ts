import { EventNames, type EventName } from './eventNames'
import type { Flow, FlowStep } from './types'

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
    loginDebugModeByPwdAndJudgeTenant: flow(EventNames.eLoginDebugModeByPwd, EventNames.eJudgeTenant),
    loginByPwdAndJudgeTenant: flow(EventNames.eLoginByPwd, EventNames.eJudgeTenant),
    loginByRegAndJudgeTenant: flow(EventNames.eLoginByReg, EventNames.eJudgeTenant),
    funcListChangeTenant: flow(EventNames.eChangeTenant),
    initAfterLogin: [...flow(EventNames.eCheckAPKUpdate), ...openAsUser],
    initAfterAccountLogin: openAsAccount,
    refreshAccountToken: [...flow(EventNames.eRefreshToken), ...openAsAccount],
    refreshToken: [
      ...flow(EventNames.eRefreshToken, EventNames.eCheckAPKUpdate, EventNames.eCheckCHCPUpdate),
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
    cancelReport: flow(EventNames.eCancelReport),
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
    fetchWaybillInfo: flow(
      EventNames.eFetchWaybillInfo,
      EventNames.eFetchOrderInfoByOID,
      EventNames.eFetchProjectByOID,
    ),
    refreshWaybillByOID: flow(EventNames.eRefreshWaybillByOID),
    driverPauseFuncList: flow(EventNames.eDriverPause),
    driverStandbyFuncList: flow(EventNames.eDriverStandby),
    fetchDriverFocuseMixerInfoFuncList: flow(EventNames.eFetchDriverFocuseMixerInfo),
    driverOnDutyFuncList: flow(EventNames.eDriverOnDuty),
    driverOffDutyFuncList: flow(EventNames.eDriverOffDuty),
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
  return names.map((name) => ({ id: name, funcName: name, params: {}, setParams: null }))
}
