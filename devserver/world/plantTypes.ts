import type { RepairCause, RepairState } from '@/config/vocabulary/repairs'
import type {
  BackReceipt as AppBackReceipt,
  PurchaseDemand as AppDemand,
  UseReceipt as AppUseReceipt,
} from '@/store/records/audit'
import type { AuxiliaryBill as AppAuxiliaryBill } from '@/store/records/auxiliaryBill'
import type { MixerCar } from '@/store/records/car'
import type { MaterialReceipt as AppMaterialReceipt } from '@/store/records/materialReceipt'
import type { Order as AppOrder, OrderAlteration as AppAlteration } from '@/store/records/order'
import type { NavRoute, Project as AppProject, SiteContact } from '@/store/records/project'
import type { PrdTaskProportion, RecipeType } from '@/store/records/recipe'
import type { PipeTask as AppPipeTask, PumpTask as AppPumpTask } from '@/store/records/siteTask'
import type { Waybill as AppWaybill, WaybillCheck, CheckParty } from '@/store/records/waybill'
import type { DeepRequired } from './types'
import type { RecipeState } from '@/config/vocabulary/recipes'

/** Longitude and latitude in WGS-84, which the servers use for all positions. */
export type LonLat = [longitude: number, latitude: number]

/** A mixer truck or a pump car. */
export interface Car extends MixerCar {
  tid: string
  species: 'scsp_mixer' | 'scsp_portable_pump' | 'scsp_fixed_pump'
  /** Ids of the users who may drive it, separated by commas. */
  driverIDs: string
  /** Id of its current driver; the same as `onDutyDriverOID`. */
  driverID: string
  onDutyDriverOID: string
  surplusAmount: number
  /** Id of its current waybill, or of the last one. */
  lastTaskDetailID: string
  createTime: string
  /** Time at which the truck became ready for its next load. The queue is sorted by it. */
  readyTime: string
  pumpType?: 'scpt_auto_pump' | 'scpt_trailer_pump'
  /** Ids of a pump car's crew, separated by commas. */
  pumpManIDs?: string
  onDutyPumpManID?: string
  onDutyPumpManName?: string
}

export interface Project extends AppProject {
  tid: string
  name: string
  projectShortName: string
  customerID: string
  address: string
  state: 'scs_progressing' | 'scs_finished'
  createTime: string
  constructionManager: SiteContact[]
  constructionMember: SiteContact[]
  salesman: { userID: string }[]
  totalDistances: NonNullable<AppProject['totalDistances']>
  navRoutes: DeepRequired<NavRoute>[]
  geoFence: { type: string; center: LonLat; radius: number }
  /** Distance from the plant by road, in kilometres. */
  distance: number
}

export interface Customer {
  customerID: string
  tid: string
  name: string
}

type Totals = 'reportCa' | 'deliverCa' | 'statisticsCa' | 'signVolume' | 'mixerSent'

export type Order = AppOrder & Required<Pick<AppOrder, Totals | 'distance' | 'updateTime'>>

export interface OrderSequence {
  sid: string
  tid: string
  sequenceTask: { taskSid: string }[]
}

export interface OrderAlteration extends AppAlteration {
  tid: string
  creatorID: string
}

export interface BatchPlan {
  sid: string
  tid: string
  state: string
  createTime: string
  creatorID: string
  prdTask: Partial<AppOrder>
  beginTime: string
  endTime: string
  etCustomerBegin: string
  etCustomerEnd: string
  /** Days from one order to the next. */
  frequency: 1 | 2
  /** Number of orders booked so far. */
  booked: number
}

type Measures = 'totalVolume' | 'signVolume' | 'surplusVolume' | 'distance' | 'taskDetailCompute' | 'checking'

export type Waybill = AppWaybill &
  Required<Pick<AppWaybill, Measures>> & {
    tid: string
    driverID: string
    pumpmanID?: string
    /** Volume and reason from each party's check of the waybill. The results are in `checking`. */
    checks?: Partial<Record<CheckParty | 'others', Pick<WaybillCheck, 'actualSignVolume' | 'reason'>>>
  }

export interface AuxiliaryBill extends AppAuxiliaryBill {
  tid: string
  driverID: string
}

/** A task as the server stores it. Until its crew receives it, its state is `ppts_scheduling`. */
type StoredTask<T extends { state: string }> = Omit<T, 'state'> & {
  tid: string
  state: T['state'] | 'ppts_scheduling'
  updateTime?: string
}
export type PumpTask = StoredTask<AppPumpTask>
export type PipeTask = StoredTask<AppPipeTask>

export interface MaterialReceipt extends AppMaterialReceipt {
  tid: string
  driverMobile: string
  createTime: number
  updateTime: number
}

export type PurchaseDemand = AppDemand & { tid: string }
export type UseReceipt = AppUseReceipt & { tid: string }
export type BackReceipt = AppBackReceipt & { tid: string }

/** A sales order of the trading platform and its lines. */
export interface SaleOrder {
  id: string
  tid: string
  order_number: string
  customer_name: string
  creator_name: string
  expect_amount: number
  act_amount: number
  pay_amount: number
  status: '1' | '2' | '3'
  lines: {
    id: string
    product_id: string
    unit_price: number
    expect_qty: number
    expect_amount: number
    act_qty: number
    act_amount: number
    carInfo: object[]
  }[]
}

export interface QrCode {
  quickResponseCodeID: string
  relationResourceId: string
  relationResourceType: string
}

export interface PrintJob {
  jobId: string
  pdfUrl: string
  /** Number of progress requests so far. */
  requestCount: number
}

/** A silo or another storage place for raw material. Quantities are in kilograms. */
export interface StockItem {
  inventoryID: string
  tid: string
  /** The mixing line that this storage belongs to; empty if all mixing lines share it. */
  mixerID: string
  code: string
  name: string
  sysMaterial: { materialTypeName: string }
  presentQuantity: number
  maxQuantity: number
  maxQuantityWarning: number
  minQuantityWarning: number
  state: string
}

/** A mix design of an order for one of the plant's mixing lines. */
export interface Recipe extends Omit<Required<PrdTaskProportion>, 'stateName'> {
  tid: string
  taskID: string
  mixerID: string
  type: RecipeType
  state: RecipeState
}

/** A machine or another device that can break. */
export interface Device {
  sid: string
  tid: string
  deviceNo: string
  deviceName: string
}

/** A repair with the ids of its device and users. Responses also contain their names. */
export interface Repair {
  sid: string
  tid: string
  deviceMaintainNo: string
  deviceSid: string
  /** Id of the user who has requested it. */
  maintainUser: string
  maintainType: RepairCause
  maintainPart: string
  remark: string
  serviceUser: string | null
  serviceRemark?: string
  auditUser: string | null
  auditRemark?: string
  state: RepairState
  createTime: string
  maintainTime?: string
  serviceEndTime?: string
  /** In hours. */
  repairTime?: number
}

/** A patrol, or one of its tasks. */
export interface Patrol {
  sid: string
  tid: string
  name: string
  createTime: string
}
