import type { UploadReply } from '@/store/records/file'
import type { CarState } from '@/store/records/car'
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

/** Everything that screens and steps pass to each other; each step reads and writes a few of these. */
export interface StepParams {
  phoneNumber?: string
  password?: string
  regcode?: string
  unlockCode?: string
  tid?: string
  /** Request body or query of the step's store action. */
  data?: object
  id?: string
  taskID?: string
  taskIDs?: string[]
  /** Pictures and videos to upload, as data URLs. */
  files?: string[]
  /** Ends the upload and the flow. */
  signal?: AbortSignal
  img?: string
  mCreateMsgBody?: () => object
  /** Tells the screen's list how loading a page has ended. */
  loaded?: (end: 'done' | 'fail') => void

  oneTenantFlag?: boolean
  noTenantFlag?: boolean
  res?: unknown
  /** The uploaded files; undefined when there were none, or when the upload failed. */
  resList?: UploadReply
  /** The upload has failed, so the message goes without its pictures. */
  attachmentsMissing?: boolean
  /** The step got no answer: what it sent may have arrived all the same. */
  unanswered?: boolean
  orderInfoList?: unknown[]
  count?: number
  loadingText?: string
  /** 1 after a success, 2 after a failure. */
  loadingFlag?: number
  isHandleResult?: boolean
  carState?: CarState | ''
  carStateShow?: string
  timer?: number
  route?: NavigationRoute
}

export type StepHook = (flow: Flow) => Flow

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
