import type { JoinApplication, TenantListing } from '@/store/records/account'
import type { Feature } from '@/store/records/concrete'
import type { Grade } from '@/store/records/concrete'
import type { UserInfo } from '@/store/records/account'
import type { TaskMessage } from '@/store/records/message'
import type { Rmcplant } from '@/store/records/plant'
import type { SaleOrder, SaleOrderProduct, TruckWeighing } from '@/store/records/saleOrder'
import type { BatchPlan } from '@/store/records/order'
import type { LearingPicBatch, LearingPicRecord, ScreenLimit, StoneDistribution } from '@/store/records/aggregate'
import type { BackReceipt, PurchaseDemand, UseReceipt } from '@/store/records/audit'
import type { AuxiliaryBill } from '@/store/records/auxiliaryBill'
import type { CarPosition, MixerCar } from '@/store/records/car'
import type { MaterialCar, MaterialReceipt } from '@/store/records/materialReceipt'
import type { Order, OrderAlteration, OrderFeature, OrderPumpDetail } from '@/store/records/order'
import type { NavRoute, Project, SiteContact, TransportDistance } from '@/store/records/project'
import type { PlantProportions, PrdTaskProportion, ProportionLine } from '@/store/records/recipe'
import type { EquipmentDevice, RepairTask } from '@/store/records/repair'
import type { PipeTask, PumpTask } from '@/store/records/siteTask'
import type { InventoryRecord, StatisticsRow } from '@/store/records/statistics'
import type { Waybill } from '@/store/records/waybill'

type Shown =
  | (Order | OrderAlteration | OrderFeature | OrderPumpDetail | BatchPlan | Grade | Feature | TransportDistance)
  | (Waybill | AuxiliaryBill | PumpTask | PipeTask | MixerCar | CarPosition | MaterialCar | MaterialReceipt)
  | (Project | SiteContact | NavRoute | Rmcplant | TenantListing | JoinApplication | UserInfo | TaskMessage)
  | (PlantProportions | PrdTaskProportion | ProportionLine | LearingPicBatch | LearingPicRecord | ScreenLimit)
  | (StoneDistribution | RepairTask | EquipmentDevice | PurchaseDemand | UseReceipt | BackReceipt)
  | (SaleOrder | SaleOrderProduct | TruckWeighing | StatisticsRow | InventoryRecord)

type Certain<R> = R extends unknown ? { [K in keyof R]-?: object extends Pick<R, K> ? never : K }[keyof R] : never

/** Fields that records always have. The compiler checks that they are the required fields of the record types. */
const CERTAIN = {
  auxiliaryID: 1,
  auxiliaryNo: 1,
  backNum: 1,
  batchId: 1,
  car_number: 1,
  carID: 1,
  carNo: 1,
  category: 1,
  characteristicID: 1,
  code: 1,
  constructionSite: 1,
  contactID: 1,
  contractID: 1,
  contractNo: 1,
  contractTotalDistID: 1,
  createTime: 1,
  deliveryNo: 1,
  deviceMaintainNo: 1,
  deviceName: 1,
  deviceSid: 1,
  featureID: 1,
  grossWeight: 1,
  id: 1,
  index: 1,
  job: 1,
  lat: 1,
  lon: 1,
  maintainPart: 1,
  maintainType: 1,
  material: 1,
  materialUseNum: 1,
  mixerID: 1,
  mixerName: 1,
  mobileNo: 1,
  name: 1,
  netWeight: 1,
  order_dtl_number: 1,
  order_number: 1,
  picture: 1,
  pipeTaskID: 1,
  plateNumber: 1,
  pore: 1,
  pourWay: 1,
  product_id: 1,
  projectName: 1,
  pumpCarID: 1,
  pumpTaskID: 1,
  pumpTaskNo: 1,
  requestNo: 1,
  requestTime: 1,
  return: 1,
  sid: 1,
  size: 1,
  sort: 1,
  start: 1,
  state: 1,
  status: 1,
  strengthID: 1,
  strengthNo: 1,
  sysMaterial: 1,
  tareWeight: 1,
  taskChangeID: 1,
  taskDetailID: 1,
  taskDetailNo: 1,
  taskID: 1,
  taskMsgID: 1,
  taskNo: 1,
  taskProportionSid: 1,
  tenantName: 1,
  tid: 1,
  totalDist: 1,
  totalVolume: 1,
  type: 1,
  typeName: 1,
} satisfies Record<Certain<Shown>, 1>

/** Never null either: the frame of a reply, the key of a setting, and a user's roles and rights. */
const OTHERS = ['data', 'datas', 'total', 'msg', 'key', 'rights', 'roles']

/** Sets all other fields to null. In every second row of a list the nested records stay and have the nulls inside. */
export function withNulls(value: unknown, isDeep = false): unknown {
  if (Array.isArray(value)) return value.map((row, at) => withNulls(row, at % 2 === 1))
  if (typeof value !== 'object' || value === null) return value
  const stays = ([name, member]: [string, unknown]) =>
    name in CERTAIN || OTHERS.includes(name) || (isDeep && typeof member === 'object' && !Array.isArray(member))
  return Object.fromEntries(
    Object.entries(value).map((entry) => [entry[0], stays(entry) ? withNulls(entry[1], isDeep) : null]),
  )
}
