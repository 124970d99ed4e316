import type { CarState } from '@/store/records/car'
import type { RequestError } from '@/store/requests/requestError'
import type { UploadReply } from '@/store/records/file'
import type { TaskMessage } from '@/store/records/message'
import type {
  BatchPlanBody,
  OrderAlterationBody,
  OrderBody,
  OrderCancelBody,
  OrderSequenceBody,
  SiteConfirmationBody,
} from '@/store/records/order'
import type { ListQuery } from '@/store/types'
import type { Coordinates } from '@/util/coordinates'
import type { EventName } from './eventNames'

/** A route for a navigation app, in the coordinates that the app expects. */
export interface NavigationRoute {
  start?: Coordinates
  through?: Waypoint[]
  destination: Coordinates
}

export interface Waypoint extends Coordinates {
  name: string
}

export interface SignInInput {
  phoneNumber?: string
  password?: string
  regcode?: string
  unlockCode?: string
  tid?: string
}

interface OneOrder<Body> {
  taskID?: string
  data: Body
}

interface Cancellation {
  id?: string
  data: OrderCancelBody
}

interface Report {
  mCreateMsgBody: () => Partial<TaskMessage>
}

/** What a screen gives to each step, by the step's name. Steps that are not named here need nothing. */
export interface StepInput {
  loginDebugModeByPwd: SignInInput
  loginByPwd: SignInInput
  loginByReg: SignInInput
  judgeTenant: SignInInput
  changeTenant: { tid: string }
  refreshToken: { tid: string }

  putFS: { img: string }
  /** Pictures and videos, as data URLs. The signal ends the upload, and with it the flow. */
  putFSList: { files: string[]; signal?: AbortSignal }
  refreshMessageByOID: { id?: string }
  sendReport: Report
  sendReportReturn: Report
  cancelReport: { id: string }
  SendAppointmentConfirm: { id?: string; mCreateMsgBody: () => Promise<SiteConfirmationBody> }

  openBaiduMap: { route: NavigationRoute }
  openAMap: { route: NavigationRoute }

  fetchOrderSequences: { taskID: string }
  fetchOrderInfoListByOIDs: { taskIDs: string[] }
  createOrder: { data: OrderBody[] }
  createOrderSchedule: { data: BatchPlanBody }
  createOrderSequences: { data: OrderSequenceBody }
  modifyOrderSequences: { data: OrderSequenceBody }
  modifyOrderSequencesForCustomer: { data: OrderSequenceBody }
  modifyApprovedOrderSequencesForSale: { data: OrderSequenceBody }
  modifyAndApproveOrderSequencesForSale: { data: OrderSequenceBody }
  modifyOrder: OneOrder<OrderBody>
  modifyOrderForCustomer: OneOrder<OrderBody>
  modifyApprovedOrderForSale: OneOrder<OrderBody>
  modifyAndApproveOrderForSale: OneOrder<OrderBody>
  customerTerminateOrder: Cancellation
  salesmanTerminateOrder: Cancellation
  alterOrder: { data: OrderAlterationBody }
  cancelOrderAlter: { id?: string; taskID?: string }
  fetchAlterHistory: { data: ListQuery }
  appendAlterHistory: { data: ListQuery }

  /** The truck; without it, the one in focus. */
  driverPause: { id?: string }
  driverStandby: { id?: string }
  driverOnDuty: { id?: string }
  driverOffDuty: { id?: string }
}

/** What steps find out, for the steps that follow and for the screen. */
export interface FlowOutput {
  oneTenantFlag?: boolean
  noTenantFlag?: boolean
  res?: unknown
  /** The uploaded files; undefined when there were none, or when the upload failed. */
  resList?: UploadReply
  /** The upload has failed, so the message goes without its pictures. */
  attachmentsMissing?: boolean
  /** Why the step's request failed. */
  failure?: RequestError
  orderInfoList?: unknown[]
  count?: number
  loadingText?: string
  /** 1 after a success, 2 after a failure. */
  loadingFlag?: number
  isHandleResult?: boolean
  carState?: CarState
  carStateShow?: string
}

/** What a step works with: its input, and what has been found so far. */
export type StepParams = FlowOutput & Record<string, unknown>

export type StepHook = (flow: Flow) => Flow

/** The names of a flow's steps, in their order. */
export type FlowTemplate = readonly EventName[]

export interface FlowStep {
  id: EventName
  funcName: EventName
  params: StepParams
  setParams: StepHook | null
  getResult?: StepHook | null
  exceptionHandler?: ((flow: Flow) => void) | null
}

/** The steps still to run; the first one is under way. */
export type Flow = FlowStep[]
