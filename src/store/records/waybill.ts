import type { ReconciliationState } from '@/config/vocabulary/reconciliation'
import type { WaybillState } from '@/config/vocabulary/waybills'

export type { WaybillState }

/** The parties that check a waybill's volume: the site, the salesman and the plant. */
export type CheckParty = 'ptdct_customer' | 'ptdct_sale' | 'ptdct_producer'
export type CheckState = Exclude<ReconciliationState, ''>

/**
 * One trip of a mixer truck for an order. Times are ISO strings, volumes are in cubic metres and distances in
 * kilometres. Fields that are set at a later stage of the trip are absent until then.
 */
export interface Waybill {
  taskDetailID: string
  taskDetailNo: string
  state: WaybillState
  taskID: string
  contractID: string
  projectName: string
  projectShortName?: string
  constructionSite: string
  strengthNo: string
  pourWay?: string
  creator?: string
  remark?: string
  /** A remark, for example that the driver has completed the waybill manually. */
  notes?: string

  /** Total volume sent. */
  totalVolume?: number
  /** The total volume, as shown in a chat. */
  cubicAmount?: number
  /** The parts of the total volume. */
  concreteTotalVolume?: number
  mortarTotalVolume?: number
  dryMortarVolume?: number
  waterVolume?: number
  /** Volumes loaded so far. */
  concreteProductedVolume?: number
  mortarProductedVolume?: number
  /** 0 until the customer has signed. */
  signVolume?: number
  surplusVolume?: number
  /** The volume that counts towards the order. */
  statisticsVolume?: number

  /** Empty unless the site has signed for only a part of the load. */
  returnOp?: string
  returnReason?: string
  returnRemark?: string
  returnResponsibleParty?: string
  cancelReason?: string
  cancelRemark?: string
  cancelResponsibleParty?: string
  /** A party that is absent here has not checked the waybill yet. */
  checking?: Partial<Record<CheckParty, ReconciliationState>>

  createTime: string
  startProductionTime?: string
  endProductionTime?: string
  arriveTime?: string
  startUnloadTime?: string
  endUnloadTime?: string
  backTime?: string
  updateTime?: string
  distance?: number
  taskDetailCompute?: {
    /** Remaining minutes, or a time. */
    estimatedArrivalTime?: number | string
    distanceLeft?: number
    /** JSON text: the truck's last position. */
    carLocation?: string
  }

  carID: string
  carNo: string
  carPlateNumber?: string
  /** The truck's position among the deliveries of the order. */
  systemVehicleNumber?: string | number
  driverName?: string
  driverMobileNo?: string
  /** The mixing line that loads the truck. */
  mixerID?: string
  mixerName?: string
  pumpID?: string
  pumpCarNo?: string
  pumpmanName?: string
  /** Codes of the serving pump cars, separated by semicolons. */
  pumpInfo?: string
}

/** The waybill shown in detail. If there is none, the required fields are empty. */
export interface WaybillInfo extends Partial<Omit<Waybill, 'state'>> {
  taskDetailID: string
  state: WaybillState | ''
}

/** The values that the site confirms by signing a waybill. */
export interface WaybillSignBody {
  source: 'prso_manual'
  signVolume?: number | string
  pendingVolume?: number | string
  /** Kilograms, like the net weight. */
  grossWeight?: number | string
  netWeight?: number | string
  recycleVolume?: number | string
  returnReason?: string
  returnRemark?: string
  returnResponsibleParty?: string
  /** Id of the user who signs. */
  receiverID?: string
  receiveRemark?: string
}

/** The pump that receives the load. An id is empty if the driver selects "待定", and missing if nothing is selected. */
export interface UnloadingBody {
  pumpCarID?: string
  pumpmanID?: string
}

/** One party's check of a waybill. */
export interface WaybillCheck {
  type: CheckParty | null
  checkState: CheckState
  checkUserMobile: string
  actualSignVolume: number | string
  prdTaskDetailSid: string
  reason: string
}

/** Each party's check result. Parties that haven't checked the waybill yet are absent. */
export type ReconciliationResult = Partial<Record<CheckParty, Pick<WaybillCheck, 'actualSignVolume' | 'reason'>>>
