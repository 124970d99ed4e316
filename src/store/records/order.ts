import type { OrderState } from '@/config/vocabulary/orders'
import type { OrderPumpType } from '@/config/vocabulary/pumpTasks'
import type { Attachment } from './file'
import type { GeoFence, NavRoute, TransportDistance } from './project'

export type { OrderPumpType, OrderState }

/** The purpose for which the order guide is opened, such as booking, changing or approving an order. */
export type OrderOption = 'create' | 'copy' | 'batchcreate' | 'modify' | 'modifyApproved' | 'modifyAndApprove'

/**
 * One pour of concrete at one part of a building. Times are ISO strings. Volumes, such as `ecaSalesman` and `reportCa`,
 * are in cubic metres. Speeds, such as `ecphSalesman`, are in cubic metres per hour. Fields that are set at a later
 * stage are absent until then.
 */
export interface Order {
  taskID: string
  taskNo: string
  tid: string
  state: OrderState
  contractID: string
  projectName: string
  projectShortName?: string
  customerName?: string
  /** The part of the building to be poured. */
  constructionSite: string
  creatorName?: string
  createParty?: 'ptct_construction_site' | 'ptct_concrete_manufacturer'
  createTime: string
  updateTime?: string

  address?: string
  distance?: number
  prdTaskTotalDist?: OrderDistance[]
  prdTaskGeofence?: GeoFence
  /** Absent if the project's routes apply. */
  navRoutes?: NavRoute[]
  /** The contact person on duty at the site. */
  contactName?: string
  contactMobileNo?: string
  constructionManager?: { managerUser?: Person }[]
  prdTaskWorker?: { memberUser?: Person }[]

  strengthNo: string
  strengthID?: string
  prdTaskCharacteristic?: OrderFeature[]
  stoneSpecification?: string
  /** Age in days at which the concrete must have its strength. */
  age?: number
  slump?: number
  slumpDeviation?: number
  concreteTag?: string
  requirement?: string
  remark?: string

  pourWay: string
  /** In metres, like `pumpLength` and `pumpArm`. */
  pumpHeight?: number
  pumpLength?: number
  pumpArm?: number
  pumpElbowCount?: number
  /** Number of pouring points. */
  points?: number
  /** The pumps that the customer asked for. */
  prdTaskPump?: { type: OrderPumpType; quantity: number }[]
  /** One row for each of these pumps. The car and the crew are missing or empty until the plant assigns them. */
  prdTaskPumpDetail?: OrderPumpDetail[]
  /** The pump cars that have been assigned so far. */
  pumps?: { pumpID: string }[]
  pumpScheduledState?: 'prdpss_scheduling' | 'prdpss_scheduled'
  pipeScheduledState?: 'prdpss_scheduling' | 'prdpss_scheduled'
  /** The dispatcher's note on when the pumps arrive, such as an hour or "电话联系". */
  pumpTimeRequest?: string
  /** 1 while an approved order waits for the dispatcher's plan. */
  unScheduled?: number
  /** Number of fixed pumps. */
  fixedQuantity?: number
  /** Number of truck-mounted pumps. */
  carQuantity?: number
  /** Number of truck-mounted pumps ordered. Only the sorting of the live board reads it. */
  truckMountedPumpCount?: number

  /** Booked by the customer. */
  estimatedTime?: string
  etCustomerEnd?: string
  estimatedVolume?: number
  /** In cubic metres per hour, despite its name. */
  targetVolume?: number
  /** Approved by the salesman. */
  etSalesmanBegin?: string
  etSalesmanEnd?: string
  ecaSalesman?: number
  ecphSalesman?: number
  /** The dispatcher's plan, made before the order is scheduled. */
  etSchedulerBegin?: string
  etSchedulerEnd?: string
  ecaScheduler?: number
  ecphScheduler?: number
  priority?: number
  /** Set when the dispatcher schedules the order. */
  arrangeTime?: string
  scheduledCa?: number
  scheduledEcph?: number
  prdTaskMixer?: { mixerID: string }[]

  openingTime?: string
  predictedCloseTime?: string
  closeTime?: string
  /** Total volume reported by the site. */
  reportCa?: number
  /** Volume of all waybills that are not cancelled, including loads that are still at the plant. */
  statisticsCa?: number
  /** Volume that has left the plant. */
  deliverCa?: number
  signVolume?: number
  /** Number of trucks sent. */
  mixerSent?: number
  prdTaskSuspend?: { suspendReason: string }[]
  cancelRemark?: string
  /** Codes from the tenant's list, or texts from the customer. */
  cancelReason?: string
  cancelResponsibilityParty?: string

  /** Whether site, pumps and pipes are ready for the pour. */
  prdTaskCheckStatus?: { type: CheckType; state: string }[]
  prdTaskCheckDetail?: OrderCheck[]
  prdTaskProportion?: { type: string; state: string }[]
  /** The sequence that the order belongs to. */
  prdSequenceTask?: { sid: string }
}

export interface OrderFeature {
  characteristicID: string
  /** First value of the feature, if it has any. */
  numberCubic?: number | string
  /** Second value. Only early strength has one. */
  data2?: number | string
  price?: number
}

interface Person {
  sid?: string
  name: string
  mobileNo?: string
}

export interface OrderDistance extends TransportDistance {
  /** 1 for the selected distance. */
  isDefault: 0 | 1
}

export interface OrderPumpDetail {
  sid: string
  /** Same as `sid`. Some services leave it out. */
  taskPumpDetailID?: string
  type: OrderPumpType
  pumpSid?: string
  pumpCar?: { sid: string; code: string; plateNumber?: string }
  driverUser?: Person
  prdPumpTask?: { sid: string; prdPumpTaskPumpman?: { pumpmanUser?: Person }[] }
}

type CheckType = 'ptcdt_construction' | 'ptcdt_pump' | 'ptcdt_pipe'

interface OrderCheck {
  type: CheckType
  /** "ptcds_confirmed" when done. */
  state: string
  pumpSid?: string
  checkTime?: string
  checkerUser?: Person
  /** JSON text of the confirmed values. */
  params?: string
  attachments?: Attachment[]
}

/**
 * Numbers of the plant's pumps, then of the customer's own (`selfContained…`, `sc…`). Null if the user hasn't entered
 * one.
 */
export interface PumpCounts {
  fixedPumpCount: number | null
  truckMountedPumpCount: number | null
  selfContainedPumpCount: number | null
  scTruckMountedPumpCount: number | null
}

export interface PumpSizes {
  pumpHeight: number | null
  pumpLength: number | null
  pumpArm: number | null
}

interface SentLists {
  prdTaskPump: { type: OrderPumpType; quantity: number | null }[]
  prdTaskTotalDist: Pick<OrderDistance, 'contractTotalDistID' | 'isDefault'>[]
}

/** Request body for creating or changing an order. Pump counts and sizes that the user hasn't entered are null. */
export type OrderBody = Partial<
  Omit<Order, keyof (PumpCounts & PumpSizes & SentLists)> & PumpCounts & PumpSizes & SentLists
>

/** Orders that were created together, one for each stage of a pour. */
export interface OrderSequence {
  sid: string
  /** Each `taskSid` is the `taskID` of an order. They are sorted by stage. */
  sequenceTask?: { taskSid: string }[]
}

/** Request body of a sequence: the stages, and the time window and pumps that they share. */
export interface OrderSequenceBody extends Partial<PumpCounts> {
  sid?: string
  /** Always 1. Only the server knows what it means. */
  isHazy?: 1
  tasks?: OrderBody[]
  remark?: string
  /** Time window of new orders. */
  etCustomerBegin?: string
  etCustomerEnd?: string
  /** Start of the customer's time window for changed orders. It ends at `etCustomerEnd`. */
  estimatedTime?: string
  /** The salesman's time window for changed orders. */
  etSalesmanBegin?: string
  etSalesmanEnd?: string
}

/** A request to change an order that the plant has already planned. */
export interface OrderAlteration {
  taskChangeID: string
  taskID: string
  taskNo: string
  createTime: string
  senderName?: string
  body?: string
  /** The server's description of the change. */
  message?: string
  remark?: string
  creatorName?: string
  processorName?: string
  processTime?: string
  /** 1 if approved. */
  processResult?: number
  processRemark?: string
}

export interface OrderAlterationBody {
  taskID?: string
  remark?: string
  /** JSON text of the changed values among `ca`, `ecph`, `etStart` and `etEnd`. */
  changes?: string
  creatorRole?: string
}

export interface OrderCancelBody {
  cancelReason?: string
  cancelResponsibilityParty?: string
  cancelRemark?: string | null
  notes?: string
}

/** Request body with the dispatcher's plan for an approved order. */
export interface OrderReserveBody extends Partial<PumpCounts> {
  ecaScheduler: number | null
  ecphScheduler: number
  etSchedulerBegin?: string
  etSchedulerEnd?: string
  constructionWorker: { sid: string }[]
  /** Number of stars, from 1 to 5. */
  priority: number
  mixers: string[]
  remark: string | null
  pumpScheduledTimeNotes?: string | null
}

/** Request body for scheduling an order. */
export interface OrderArrangeBody {
  arrangeTime: string
  arrangeCA: number
  arrangeCPH: number
  mixers: string[]
  remark: string | null
}

/** When an order is rescheduled, the server expects the mixing lines under a different name. */
export type OrderRearrangeBody = Omit<OrderArrangeBody, 'mixers'> & { Mixers: string[] }

/** Request body for starting the supply of an order. */
export interface OrderOpenBody {
  reportCA: number
  arrangeCPH: number
  totalDistances?: OrderDistance[]
}

/** The site's confirmation that it is ready for the pour. */
export interface SiteConfirmationBody {
  attachments?: Attachment[]
  type?: 'ptcdt_construction'
  /** JSON text of `stageConstructionCubic`, `estimatedConstructionSpeed` and `role`. */
  params?: string
}

/** A plan for recurring orders: the server creates the same order every day or every other day in a date range. */
export interface BatchPlan extends BatchPlanBody {
  sid: string
  state: string
  createTime?: string
}

export interface BatchPlanBody {
  prdTask?: OrderBody
  /** First and last booking date. */
  beginTime?: string
  endTime?: string
  /** The booked time window on the first date. */
  etCustomerBegin?: string
  etCustomerEnd?: string
  /** Days from one order to the next. */
  frequency?: 1 | 2
}
