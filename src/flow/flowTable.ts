import { EventNames } from './eventNames'
import type { FlowTemplate } from './types'

/** Steps that prepare the app after the user has signed in. */
const userStartSteps = [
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
  EventNames.eInitTinode,
  // These two come last, because the flow ends if one of them fails.
  EventNames.eFetchFSToken,
  EventNames.eFetchTTSToken,
] as const

/** The same for accounts without a plant. */
const accountStartSteps = [
  EventNames.eCreateBottomsByAccount,
  EventNames.eSelectPageByAccount,
  EventNames.eInitJPush,
  EventNames.eSetJPushAlias,
  EventNames.eSetJPushTags,
  EventNames.eSetRecieveNotificationInAndroidCallback,
  EventNames.eSetRecieveMessageInAndroidCallback,
] as const

/** All flows, grouped by the kind of user that they were first made for. Some are not used by any screen. */
export const FlowTable = {
  common: {
    loginDebugModeByPwdAndJudgeTenant: [EventNames.eLoginDebugModeByPwd, EventNames.eJudgeTenant],
    loginByPwdAndJudgeTenant: [EventNames.eLoginByPwd, EventNames.eJudgeTenant],
    loginByRegAndJudgeTenant: [EventNames.eLoginByReg, EventNames.eJudgeTenant],
    funcListChangeTenant: [EventNames.eChangeTenant],
    initAfterLogin: [EventNames.eCheckAPKUpdate, ...userStartSteps],
    initAfterAccountLogin: accountStartSteps,
    refreshAccountToken: [EventNames.eRefreshToken, ...accountStartSteps],
    refreshToken: [
      EventNames.eRefreshToken,
      EventNames.eCheckAPKUpdate,
      EventNames.eCheckCHCPUpdate,
      ...userStartSteps,
    ],
    refreshChangeRoleGroup: [
      EventNames.eCreateBottomsByRoles,
      EventNames.eFetchMsgForBoxBadge,
      EventNames.eSelectPageByRole,
    ],
    sendReport: [EventNames.eSendReport],
    sendReportWithImages: [EventNames.ePutFSList, EventNames.eSendReport],
    sendReportReturn: [EventNames.eSendReportReturn, EventNames.eRouterBack],
    cancelReport: [EventNames.eCancelReport],
    logout: [EventNames.eLogout, EventNames.eDeleteJPushAlias, EventNames.eLogoutTinode],
    fetchCustomerProjects: [
      EventNames.eBeginGetCustomerProjects,
      EventNames.eFetchCustomerManagerProject,
      EventNames.eFetchCustomerWorkerProject,
      EventNames.eFinishGetCustomerProjects,
    ],
  },

  construction_manager: {
    fetchOrderInfo: [EventNames.eFetchOrderInfoByOID, EventNames.eFetchProjectByOID],
    createOrderSchedule: [EventNames.eCreateOrderSchedule],
    createOrderSequences: [EventNames.eCreateOrderSequences],
    modifyOrder: [EventNames.eModifyOrder, EventNames.eRouterBack],
    modifyOrderSequences: [EventNames.eModifyOrderSequences, EventNames.eRouterBack],
    modifyOrderForCustomer: [EventNames.eModifyOrderForCustomer, EventNames.eRouterBack],
    modifyOrderSequencesForCustomer: [EventNames.eModifyOrderSequencesForCustomer, EventNames.eRouterBack],
    createAndModifyOrderSequences: [
      EventNames.eCreateOrderSequences,
      EventNames.eFetchOrderSequences,
      EventNames.eModifyOrderSequences,
      EventNames.eRouterBack,
    ],
    fetchOrderSequences: [EventNames.eFetchOrderSequences, EventNames.eFetchOrderInfoListByOIDs],
    alterOrder: [EventNames.eAlterOrder, EventNames.eRouterBack],
    terminateOrder: [EventNames.eCustomerTerminateOrder, EventNames.eFetchOrderInfoByOID, EventNames.eRouterBack],
    fetchAlterHistory: [EventNames.eFetchAlterHistory],
    appendAlterHistory: [EventNames.eAppendAlterHistory],
    cancelOrderAlterForRefreshAlterHistroy: [EventNames.eCancelOrderAlter],
    cancelOrderAlterForRefreshMsg: [EventNames.eCancelOrderAlter, EventNames.eRefreshMessageByOID],
    sendAppointmentConfirm: [
      EventNames.ePutFSList,
      EventNames.eSendAppointmentConfirm,
      EventNames.eRefreshMessageByOID,
    ],
  },

  mixer_drivers: {
    fetchWaybillInfo: [EventNames.eFetchWaybillInfo, EventNames.eFetchOrderInfoByOID, EventNames.eFetchProjectByOID],
    refreshWaybillByOID: [EventNames.eRefreshWaybillByOID],
    driverPauseFuncList: [EventNames.eDriverPause],
    driverStandbyFuncList: [EventNames.eDriverStandby],
    fetchDriverFocuseMixerInfoFuncList: [EventNames.eFetchDriverFocuseMixerInfo],
    driverOnDutyFuncList: [EventNames.eDriverOnDuty],
    driverOffDutyFuncList: [EventNames.eDriverOffDuty],
  },

  salesman: {
    terminateOrder: [EventNames.eSalesmanTerminateOrder, EventNames.eFetchOrderInfoByOID, EventNames.eRouterBack],
    modifyApprovedOrderForSale: [EventNames.eModifyApprovedOrderForSale, EventNames.eRouterBack],
    modifyApprovedOrderSequencesForSale: [EventNames.eModifyApprovedOrderSequencesForSale, EventNames.eRouterBack],
    modifyAndApproveOrderForSale: [EventNames.eModifyAndApproveOrderForSale, EventNames.eRouterBack],
    modifyAndApproveOrderSequencesForSale: [EventNames.eModifyAndApproveOrderSequencesForSale, EventNames.eRouterBack],
  },
} as const satisfies Record<string, Record<string, FlowTemplate>>
