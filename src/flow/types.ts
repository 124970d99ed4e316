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
  waypoints?: Waypoint[]
  destination: Coordinates
}

export interface Waypoint extends Coordinates {
  name: string
}

export interface SignInInput {
  phoneNumber?: string
  password?: string
  /** The code from the SMS, for a sign-in without a password. */
  regcode?: string
  /** A second secret that users choose with their password. They need it to sign in to a locked account. */
  unlockCode?: string
  tid?: string
}

interface OrderChange<Body> {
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

/** The input that each step gets from the screen, by the step's name. Steps that aren't listed need no input. */
export interface StepInput {
  loginDebugModeByPwd: SignInInput
  loginByPwd: SignInInput
  loginByReg: SignInInput
  judgeTenant: SignInInput
  changeTenant: { tid: string }
  refreshToken: { tid: string }

  putFS: { img: string }
  /** Pictures and videos as data URLs. The signal aborts the upload and ends the flow. */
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
  modifyOrder: OrderChange<OrderBody>
  modifyOrderForCustomer: OrderChange<OrderBody>
  modifyApprovedOrderForSale: OrderChange<OrderBody>
  modifyAndApproveOrderForSale: OrderChange<OrderBody>
  customerTerminateOrder: Cancellation
  salesmanTerminateOrder: Cancellation
  alterOrder: { data: OrderAlterationBody }
  cancelOrderAlter: { id?: string; taskID?: string }
  fetchAlterHistory: { data: ListQuery }
  appendAlterHistory: { data: ListQuery }

  /** The truck's id. By default, the truck that the driver's home page shows. */
  driverPause: { id?: string }
  driverStandby: { id?: string }
  driverOnDuty: { id?: string }
  driverOffDuty: { id?: string }
}

/** The results of steps, for later steps and for the screen. */
export interface FlowOutput {
  oneTenantFlag?: boolean
  noTenantFlag?: boolean
  /** The response to the upload of a single picture. */
  res?: unknown
  /** The uploaded files. Undefined if there were none or if the upload failed. */
  resList?: UploadReply
  /** True if the upload failed, so that the report or the site's confirmation is sent without attachments. */
  attachmentsMissing?: boolean
  /** Why the step's request failed. */
  failure?: RequestError
  orderInfoList?: unknown[]
  count?: number
  loadingText?: string
  /** 1 after a success, 2 after a failure. */
  loadingFlag?: number
  /** Whether the report was withdrawn. */
  isHandleResult?: boolean
  carState?: CarState
  carStateShow?: string
}

/** The parameters of a step: its input and its own results. */
export type StepParams = FlowOutput & Record<string, unknown>

/** A function of the screen that runs the flow. Steps call it to get their input or to return their results. */
export type StepHook = (flow: Flow) => Flow

/** The names of a flow's steps, in order. */
export type FlowTemplate = readonly EventName[]

export interface FlowStep {
  id: EventName
  /** Always the same as `id`. */
  funcName: EventName
  params: StepParams
  setParams: StepHook | null
  getResult?: StepHook | null
  exceptionHandler?: ((flow: Flow) => void) | null
}

/** The remaining steps. The first one is running. */
export type Flow = FlowStep[]
