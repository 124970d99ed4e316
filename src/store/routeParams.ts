import type { RouteName } from '@/config/routeNames'
import type { MaterialCar, TicketCheck } from './records/materialReceipt'
import type { Order, OrderPumpDetail } from './records/order'
import type { RepairTask } from './records/repair'
import type { PeriodRange } from './records/statistics'
import type { Waybill, WaybillInfo } from './records/waybill'
import type { RequestError } from './requests/requestError'

/** For the screens of a home tile that has several variants of one screen. */
interface Variant {
  pageName: string
}

/** The period that the list of statistics before it had; today when absent. */
interface SamePeriod {
  msgRange: PeriodRange
}

/** The plant that somebody applies to. */
interface JoinedPlant {
  name: string
  tid: string
}

/**
 * What each screen takes from the one that opens it, the only contract between areas. A screen that is not
 * named takes nothing. After a reload and on the way back nothing of it is there.
 */
export interface RouteParams {
  /** 0 collects pictures for the recognition of aggregates, 1 tests it. */
  aitest: { flag: 0 | 1 }
  bossanalysistemplate: Variant
  /** With the route that the check of one waybill leads back to; without it, the next one is scanned. */
  checkwaybill: { taskDetailID: string; router?: RouteName }
  commentorder: { order: object; commentTemplateType: string }
  contacts: { entityType: string; entityObject: object | null }
  customerinfo: JoinedPlant
  groupchat: { groupName: string; groupID: string }
  historymsg: { nowpage: RouteName | 'auxiliarybillinfo' }
  interruptedfeedstatisbasecustomer: SamePeriod
  interruptedfeedstatisbaseproject: Partial<Variant & SamePeriod>
  materialdriverwaybilllist: Variant
  /** The way of the current car for the current order, or that of the given truck with material. */
  mapnavigation: {
    isReturning: boolean
    isPump?: boolean
    /** Knows what is left of the way. */
    waybill?: Waybill
    isMaterialCar?: boolean
    materialCar?: MaterialCar
  }
  mappump: { pump: OrderPumpDetail }
  materialinfo: JoinedPlant
  mixerwaitstatisbasecustomer: SamePeriod
  mixerwaitstatisbaseproject: Partial<Variant & SamePeriod>
  networkerror: { err: RequestError }
  /** A receipt as the plant proposes it, and the picture of its ticket, as bare base64 text. */
  ocrconfirm: { data: TicketCheck; img: string }
  openingappraisal: Variant
  orderlist: { isFace: boolean }
  /** With a record that the talk is about; a waybill is linked to in a first message. */
  p2pchat: {
    userName: string
    userID: string
    type?: string
    id?: string
    taskID?: string
    taskNo?: string
    taskDetailNo?: string
  }
  /** The text of the code; empty when nothing was scanned. */
  patrolinfo: { scanResult: string }
  /** The number of an order or a waybill names its document. */
  pdfviewer: { type: 'task' | 'taskDetail'; pageName: string; taskID?: string; taskDetailID?: string }
  proportionschedule: Variant
  purchaseauditinfo: { sid: string }
  purchaseauditlist: Variant
  qrcodeshow: { title: string; qrcodeValue: string }
  rentalinfo: JoinedPlant
  repairinfo: { deviceMaintainNo: string }
  repairmanage: Variant
  /** The task as the server gave it. */
  repairmodify: { repairInfo: RepairTask }
  repairtaskarrangelist: { deviceMaintainNo: string }
  rmcmanufacturerschoose: { province: string }
  rmcmanufacturersinfo: JoinedPlant
  /** How many stones a sample has of each size, the smallest first. */
  simulation: { ballCount: number[] }
  taskplan: { contractID: string }
  taskplanforproject: Variant
  vehiclestatisbasedriver: SamePeriod
  vehiclestatisbasevehicle: Partial<SamePeriod>
  warehousebackreceiptinfo: { sid: string }
  warehousebackreceiptslist: Variant
  warehouseusereceiptinfo: { sid: string }
  warehouseusereceiptslist: Variant
  waybillscan: { isScan: boolean }
  waybillstatisbasecustomer: SamePeriod
  waybillstatisbaseproject: Partial<SamePeriod>
  waybillsurplus: { waybillInfo: WaybillInfo; orderInfo: Order }
}

export type ParamsOf<R extends RouteName> = R extends keyof RouteParams ? RouteParams[R] : Record<string, never>
