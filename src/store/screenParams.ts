import type { RouteName } from '@/config/routeNames'
import type { MaterialCar, TicketCheck } from './records/materialReceipt'
import type { Order, OrderPumpDetail } from './records/order'
import type { PeriodRange } from './records/statistics'
import type { Waybill, WaybillInfo } from './records/waybill'
import type { RequestError } from './requests/requestError'

/** For screens whose home tiles pass the name of a variant, such as one kind of analysis. */
interface Variant {
  pageName: string
}

/** The period chosen in the previous list of statistics; today if absent. */
interface SelectedPeriod {
  msgRange: PeriodRange
}

/** The plant that the user applies to. */
interface ChosenPlant {
  name: string
  tid: string
}

/**
 * The parameters that each screen gets from the screen that opens it. A screen without an entry has none. When the user
 * comes back to a screen, its parameters are available again. For reloads, see `routeParams`.
 */
export interface RouteParams {
  /** 0 tests the service that measures the stones in a picture, 1 the service that classifies them. */
  aitest: { flag: 0 | 1 }
  bossanalysistemplate: Variant
  /**
   * `router` is the screen that opens the check of a single waybill. Without it, the user can scan the next one.
   * `isRecheck` is set if the user has opened the waybill from the results of the earlier ones.
   */
  checkwaybill: { taskDetailID: string; router?: RouteName; isRecheck?: boolean }
  commentorder: { order: object; commentTemplateType: string }
  contacts: { entityType: string; entityObject: object | null }
  customerinfo: ChosenPlant
  groupchat: { groupName: string; groupID: string }
  /** The screen whose record the messages are about. `driverauxiliaryinfo` is called "auxiliarybillinfo" here. */
  historymsg: { nowpage: RouteName | 'auxiliarybillinfo' }
  interruptedfeedstatisbasecustomer: SelectedPeriod
  interruptedfeedstatisbaseproject: Partial<SelectedPeriod>
  materialdriverwaybilllist: Variant
  /** Shows the route of `materialCar`, or the route of the current truck for the current order. */
  mapnavigation: {
    isReturning: boolean
    isPump?: boolean
    /** The waybill whose remaining trip is shown. Without it, the map estimates the rest from the truck's position. */
    waybill?: Waybill
    isMaterialCar?: boolean
    materialCar?: MaterialCar
  }
  mappump: { pump: OrderPumpDetail }
  materialinfo: ChosenPlant
  mixerwaitstatisbasecustomer: SelectedPeriod
  mixerwaitstatisbaseproject: Partial<SelectedPeriod>
  networkerror: { err: RequestError }
  /** The receipt that the service suggests, and the ticket's picture as base64, without the prefix of a data URL. */
  ocrconfirm: { data: TicketCheck; img: string }
  /** `isFace` is true after face recognition. The list then starts a new order at once. */
  orderlist: { isFace: boolean }
  /**
   * The optional fields describe the order or waybill from which the user has opened the conversation. If `type` is
   * "waybill", the screen first sends a link to the waybill.
   */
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
  /** `pageName` is the number of the order or the waybill, after which the document is named. */
  pdfviewer: { type: 'task' | 'taskDetail'; pageName: string; taskID?: string; taskDetailID?: string }
  purchaseauditinfo: { sid: string }
  qrcodeshow: { title: string; qrcodeValue: string }
  rentalinfo: ChosenPlant
  repairinfo: { deviceMaintainNo: string }
  repairmanage: Variant
  repairtaskarrangelist: { deviceMaintainNo: string }
  rmcmanufacturerschoose: { province: string }
  rmcmanufacturersinfo: ChosenPlant
  /** How many stones a sample has of each size, the smallest first. */
  simulation: { ballCount: number[] }
  taskplan: { contractID: string }
  vehiclestatisbasedriver: SelectedPeriod
  vehiclestatisbasevehicle: Partial<SelectedPeriod>
  warehousebackreceiptinfo: { sid: string }
  warehouseusereceiptinfo: { sid: string }
  /** `isScan` opens the scanner at once. */
  waybillscan: { isScan: boolean }
  waybillstatisbasecustomer: SelectedPeriod
  waybillstatisbaseproject: Partial<SelectedPeriod>
  waybillsurplus: { waybillInfo: WaybillInfo; orderInfo: Order }
}

export type ParamsOf<R extends RouteName> = R extends keyof RouteParams ? RouteParams[R] : Record<string, never>
