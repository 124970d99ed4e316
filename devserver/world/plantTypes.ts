import type { RepairCause, RepairState } from '@/config/vocabulary/otherRecords'
import type {
  BackReceipt as ShownBackReceipt,
  PurchaseDemand as ShownDemand,
  UseReceipt as ShownUseReceipt,
} from '@/store/records/audit'
import type { AuxiliaryBill as ShownAuxiliaryBill } from '@/store/records/auxiliaryBill'
import type { MixerCar } from '@/store/records/car'
import type { MaterialReceipt as ShownMaterialReceipt } from '@/store/records/materialReceipt'
import type { Order as ShownOrder, OrderAlteration as ShownAlteration } from '@/store/records/order'
import type { NavRoute, Project as ShownProject, SiteContact } from '@/store/records/project'
import type { PrdTaskProportion, RecipeState, RecipeType } from '@/store/records/recipe'
import type { PipeTask as ShownPipeTask, PumpTask as ShownPumpTask } from '@/store/records/siteTask'
import type { Waybill as ShownWaybill, WaybillCheck, CheckParty } from '@/store/records/waybill'
import type { Complete } from './types'

/** Longitude and latitude in WGS-84, as the servers keep all places. */
export type Place = [longitude: number, latitude: number]

/** A mixer truck or a pump car. */
export interface Car extends MixerCar {
  tid: string
  species: 'scsp_mixer' | 'scsp_portable_pump' | 'scsp_fixed_pump'
  /** Who may drive it, separated by commas. */
  driverIDs: string
  /** Who drives it now; the same person as `onDutyDriverOID`. */
  driverID: string
  onDutyDriverOID: string
  surplusAmount: number
  /** Its last or current waybill. */
  lastTaskDetailID: string
  createTime: string
  /** Since when it stands ready: the order of the queue. */
  readyTime: string
  pumpType?: 'scpt_auto_pump' | 'scpt_trailer_pump'
  /** The crew of a pump car, separated by commas, and who of them is on duty. */
  pumpManIDs?: string
  onDutyPumpManID?: string
  onDutyPumpManName?: string
}

export interface Project extends ShownProject {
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
  totalDistances: NonNullable<ShownProject['totalDistances']>
  navRoutes: Complete<NavRoute>[]
  geoFence: { type: string; center: Place; radius: number }
  /** Kilometres by road. */
  distance: number
}

export interface Customer {
  customerID: string
  tid: string
  name: string
}

type Totals = 'reportCa' | 'deliverCa' | 'statisticsCa' | 'signVolume' | 'mixerSent'

export type Order = ShownOrder & Required<Pick<ShownOrder, Totals | 'distance' | 'updateTime'>>

export interface OrderSequence {
  sid: string
  tid: string
  sequenceTask: { taskSid: string }[]
}

export interface OrderAlteration extends ShownAlteration {
  tid: string
  creatorID: string
}

export interface BatchPlan {
  sid: string
  tid: string
  state: string
  createTime: string
  creatorID: string
  prdTask: Partial<ShownOrder>
  beginTime: string
  endTime: string
  etCustomerBegin: string
  etCustomerEnd: string
  /** Days from one order to the next. */
  frequency: 1 | 2
  /** Orders made so far. */
  booked: number
}

export interface Waybill extends ShownWaybill {
  tid: string
  driverID: string
  pumpmanID?: string
  signVolume: number
  surplusVolume: number
  distance: number
  taskDetailCompute: NonNullable<ShownWaybill['taskDetailCompute']>
  checking: NonNullable<ShownWaybill['checking']>
  /** What the parties wrote when they checked it. */
  checks?: Partial<Record<CheckParty | 'others', Pick<WaybillCheck, 'actualSignVolume' | 'reason'>>>
}

export interface AuxiliaryBill extends ShownAuxiliaryBill {
  tid: string
  driverID: string
}

/** Until it is arranged, nobody works on it. */
type Arranged<T extends { state: string }> = Omit<T, 'state'> & {
  tid: string
  state: T['state'] | 'ppts_scheduling'
  updateTime?: string
}
export type PumpTask = Arranged<ShownPumpTask>
export type PipeTask = Arranged<ShownPipeTask>

export interface MaterialReceipt extends ShownMaterialReceipt {
  tid: string
  driverMobile: string
  createTime: number
  updateTime: number
}

export type PurchaseDemand = ShownDemand & { tid: string }
export type UseReceipt = ShownUseReceipt & { tid: string }
export type BackReceipt = ShownBackReceipt & { tid: string }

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
  /** Address of the document. */
  pdfUrl: string
  /** How often its progress has been asked for. */
  asked: number
}

/** Something in the plant's own stores, in kilograms. */
export interface StockItem {
  inventoryID: string
  tid: string
  /** Empty for what all lines share. */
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

/** A mix design of one order for one of the plant's lines. */
export interface Recipe extends Omit<Required<PrdTaskProportion>, 'stateName'> {
  tid: string
  taskID: string
  mixerID: string
  type: RecipeType
  state: RecipeState
}

/** Something of the plant that can break. */
export interface Device {
  sid: string
  tid: string
  deviceNo: string
  deviceName: string
}

/** A repair by the ids of its device and its people; their names are looked up when it is shown. */
export interface Repair {
  sid: string
  tid: string
  deviceMaintainNo: string
  deviceSid: string
  /** Who has asked for it. */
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
  /** Hours. */
  repairTime?: number
}

/** A round of inspections, or one task of it. */
export interface Patrol {
  sid: string
  tid: string
  name: string
  createTime: string
}
