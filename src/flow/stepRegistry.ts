import type { StepFunctions } from './engine'
import { EventNames } from './eventNames'
import * as app from './steps/app'
import * as appUpdate from './steps/appUpdate'
import * as chat from './chat/steps'
import * as driver from './steps/driver'
import * as fs from './steps/fs'
import * as hotUpdate from './steps/hotUpdate'
import * as jpush from './steps/jpush'
import * as login from './steps/login'
import * as msg from './steps/msg'
import * as msgbox from './steps/msgbox'
import * as navigationApps from './steps/navigationApps'
import * as order from './steps/order'
import * as project from './steps/project'
import * as waybill from './steps/waybill'

/** The function of each step, by the step's name. */
export const StepRegistry: StepFunctions = {
  [EventNames.eLoginDebugModeByPwd]: login.funcLoginDebugModeByPwd,
  [EventNames.eLoginByPwd]: login.funcLoginByPwd,
  [EventNames.eLoginByReg]: login.funcLoginByReg,
  [EventNames.eChangeTenant]: login.funcChangeTenant,
  [EventNames.eRefreshToken]: login.funcRefreshToken,
  [EventNames.eFetchAuthInfo]: login.funcFetchAuthInfo,
  [EventNames.eLogout]: login.funcLogout,

  [EventNames.eFetchFSToken]: fs.funcFetchFSToken,
  [EventNames.ePutFS]: fs.funcPutFS,
  [EventNames.ePutFSList]: fs.funcPutFSList,

  [EventNames.eJudgeTenant]: login.funcJudgeTenant,
  [EventNames.eCreateBottomsByRoles]: app.funcCreateBottomsByRoles,
  [EventNames.eCreateBottomsByAccount]: app.funcCreateBottomsByAccount,
  [EventNames.eSelectPageByRole]: app.funcSelectPageByRole,
  [EventNames.eSelectPageByAccount]: app.funcSelectPageByAccount,
  [EventNames.eChangePage]: app.funcChangePage,
  [EventNames.eTest]: app.test,
  [EventNames.eRequestFullScreen]: app.funcRequestFullScreen,
  [EventNames.eFetchTTSToken]: app.funcFetchTTSToken,
  [EventNames.eSetTimer]: app.funcSetTimer,
  [EventNames.eCheckAPKUpdate]: appUpdate.checkAPKUpdateStep,
  [EventNames.eCheckCHCPUpdate]: hotUpdate.funcCheckCHCPUpdate,
  [EventNames.eGetBaseInfo_PourWay]: app.funcGetBaseInfo_PourWay,
  [EventNames.eGetBaseInfo_Params]: app.funcGetBaseInfo_Params,
  [EventNames.eRouterBack]: app.funcRouterBack,

  [EventNames.eInitJPush]: jpush.funcInitJPush,
  [EventNames.eSetJPushAlias]: jpush.funcSetJPushAlias,
  [EventNames.eDeleteJPushAlias]: jpush.funcDeleteJPushAlias,
  [EventNames.eSetJPushTags]: jpush.funcSetJPushTags,
  [EventNames.eSetRecieveNotificationInAndroidCallback]: jpush.funcSetRecieveNotificationInAndroidCallback,
  [EventNames.eSetRecieveMessageInAndroidCallback]: jpush.funcSetRecieveMessageInAndroidCallback,
  [EventNames.eOpenNotificationInAndroidCallback]: jpush.funcOpenNotificationInAndroidCallback,

  [EventNames.eFetchMsgForBoxBadge]: msgbox.funcFetchMsgForBoxBadge,
  [EventNames.eRefreshMessageByOID]: msg.funcRefreshMessageByOID,
  [EventNames.eSendReport]: msg.funcSendReport,
  [EventNames.eCancelReport]: msg.funcCancelReport,
  [EventNames.eSendReportReturn]: msg.funcSendReportReturn,

  [EventNames.eCheckBaiduMap]: navigationApps.funcCheckBaiduMap,
  [EventNames.eOpenBaiduMap]: navigationApps.funcOpenBaiduMap,
  [EventNames.eCheckAMap]: navigationApps.funcCheckAMap,
  [EventNames.eOpenAMap]: navigationApps.funcOpenAMap,

  [EventNames.eSendAppointmentConfirm]: order.funcSendAppointmentConfirm,
  [EventNames.eOpenOrder]: order.funcOpenOrder,
  [EventNames.eFetchOrderInfoByOID]: order.funcFetchOrderInfoByOID,
  [EventNames.eFetchOrderInfoListByOIDs]: order.funcFetchOrderInfoListByOIDs,
  [EventNames.eCreateOrder]: order.funcCreateOrder,
  [EventNames.eModifyOrder]: order.funcModifyOrder,
  [EventNames.eModifyOrderForCustomer]: order.funcModifyOrderForCustomer,
  [EventNames.eModifyApprovedOrderForSale]: order.funcModifyApprovedOrderForSale,
  [EventNames.eCustomerTerminateOrder]: order.funcCustomerTerminateOrder,
  [EventNames.eSalesmanTerminateOrder]: order.funcSalesmanTerminateOrder,
  [EventNames.eAlterOrder]: order.funcAlterOrder,
  [EventNames.eCreateOrderSchedule]: order.funcCreateOrderSchedule,
  [EventNames.eCreateOrderSequences]: order.funcCreateOrderSequences,
  [EventNames.eModifyOrderSequences]: order.funcModifyOrderSequences,
  [EventNames.eModifyOrderSequencesForCustomer]: order.funcModifyOrderSequencesForCustomer,
  [EventNames.eModifyApprovedOrderSequencesForSale]: order.funcModifyApprovedOrderSequencesForSale,
  [EventNames.eModifyAndApproveOrderForSale]: order.funcModifyAndApproveOrderForSale,
  [EventNames.eModifyAndApproveOrderSequencesForSale]: order.funcModifyAndApproveOrderSequencesForSale,
  [EventNames.eFetchOrderSequences]: order.funcFetchOrderSequences,
  [EventNames.eFetchAlterHistory]: order.funcFetchAlterHistory,
  [EventNames.eAppendAlterHistory]: order.funcAppendAlterHistory,
  [EventNames.eCancelOrderAlter]: order.funcCancelOrderAlter,

  [EventNames.eFetchProjectByOID]: project.funcFetchProjectByOID,
  [EventNames.eBeginGetCustomerProjects]: project.funcBeginGetCustomerProjects,
  [EventNames.eFetchCustomerManagerProject]: project.funcFetchCustomerManagerProject,
  [EventNames.eFetchCustomerWorkerProject]: project.funcFetchCustomerWorkerProject,
  [EventNames.eFinishGetCustomerProjects]: project.funcFinishGetCustomerProjects,

  [EventNames.eFetchWaybillInfo]: waybill.funcFetchWaybillInfo,
  [EventNames.eRefreshWaybillByOID]: waybill.funcRefreshWaybillByOID,
  [EventNames.eDriverPause]: driver.funcDriverPause,
  [EventNames.eDriverStandby]: driver.funcDriverStandby,
  [EventNames.eFetchDriverFocuseMixerInfo]: driver.funcFetchDriverFocuseMixerInfo,
  [EventNames.eDriverOnDuty]: driver.funcDriverOnDuty,
  [EventNames.eDriverOffDuty]: driver.funcDriverOffDuty,

  [EventNames.eInitTinode]: chat.funcInitTinode,
  [EventNames.eLogoutTinode]: chat.funcLogoutTinode,
}
