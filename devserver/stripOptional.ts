import type { AccountToken, JoinApplication, TenantListing, UserInfo } from '@/store/records/account'
import type {
  BatchStatistics,
  LearingPicBatch,
  LearingPicRecord,
  ScreenLimit,
  StoneDistribution,
  StoneGradation,
} from '@/store/records/aggregate'
import type { BackReceipt, DemandedMaterial, PurchaseDemand, UseReceipt } from '@/store/records/audit'
import type { AuxiliaryBill } from '@/store/records/auxiliaryBill'
import type { CarPosition, MixerCar } from '@/store/records/car'
import type { Feature, Grade } from '@/store/records/concrete'
import type { Attachment, StoredFile } from '@/store/records/file'
import type { MaterialCar, MaterialReceipt } from '@/store/records/materialReceipt'
import type { TaskMessage } from '@/store/records/message'
import type { BatchPlan, Order, OrderAlteration, OrderFeature, OrderPumpDetail } from '@/store/records/order'
import type { Rmcplant } from '@/store/records/plant'
import type { NavRoute, Project, SiteContact, TransportDistance } from '@/store/records/project'
import type { QrcodeInfo } from '@/store/records/qrcode'
import type { PrdTaskProportion, ProportionLine } from '@/store/records/recipe'
import type { EquipmentDevice, RepairTask } from '@/store/records/repair'
import type { SaleOrder, SaleOrderProduct, TruckWeighing } from '@/store/records/saleOrder'
import type { PipeTask, PumpTask } from '@/store/records/siteTask'
import type { StatisticsRow } from '@/store/records/statistics'
import type { UserRecord } from '@/store/records/user'
import type { Waybill } from '@/store/records/waybill'

type RequiredKeys<R> = { [K in keyof R]-?: object extends Pick<R, K> ? never : K }[keyof R]

/** Lists the required fields of a record. The compiler checks the list against the record's type. */
const requiredFields = <R>(fields: Record<RequiredKeys<R>, 1>): Readonly<Record<string, 1>> => fields

/**
 * Required fields for each kind of record. The first of these keys that a record contains determines its kind. Fields
 * after a spread are required by a second type of record with the same key.
 */
const REQUIRED_FIELDS: Readonly<Record<string, Readonly<Record<string, 1>>>> = {
  accountOID: requiredFields<AccountToken>({ token: 1, expire: 1, accountOID: 1 }),
  // Keep roles and rights, because the app would be empty without them.
  rabcUserId: { ...requiredFields<UserInfo>({ id: 1, name: 1, mobileNo: 1 }), roles: 1, rights: 1 },
  job_code: requiredFields<UserRecord>({ id: 1 }),
  taskDetailID: requiredFields<Waybill>({
    taskDetailID: 1,
    taskDetailNo: 1,
    state: 1,
    taskID: 1,
    contractID: 1,
    projectName: 1,
    constructionSite: 1,
    strengthNo: 1,
    createTime: 1,
    carID: 1,
    carNo: 1,
  }),
  taskChangeID: requiredFields<OrderAlteration>({ taskChangeID: 1, taskID: 1, taskNo: 1, createTime: 1 }),
  auxiliaryID: requiredFields<AuxiliaryBill>({ auxiliaryID: 1, auxiliaryNo: 1, typeName: 1, state: 1, createTime: 1 }),
  pumpTaskID: requiredFields<PumpTask>({
    pumpTaskID: 1,
    pumpTaskNo: 1,
    pumpCarID: 1,
    taskID: 1,
    taskNo: 1,
    projectName: 1,
    state: 1,
    createTime: 1,
  }),
  pipeTaskID: requiredFields<PipeTask>({
    pipeTaskID: 1,
    type: 1,
    taskID: 1,
    taskNo: 1,
    projectName: 1,
    state: 1,
    createTime: 1,
  }),
  taskMsgID: requiredFields<TaskMessage>({ taskMsgID: 1, category: 1, type: 1, state: 1, createTime: 1 }),
  taskID: requiredFields<Order>({
    taskID: 1,
    taskNo: 1,
    tid: 1,
    state: 1,
    contractID: 1,
    projectName: 1,
    constructionSite: 1,
    createTime: 1,
    strengthNo: 1,
    pourWay: 1,
  }),
  prdTask: requiredFields<BatchPlan>({ sid: 1, state: 1 }),
  taskPumpDetailID: requiredFields<OrderPumpDetail>({ sid: 1, type: 1 }),
  contractID: requiredFields<Project>({ contractID: 1, contractNo: 1, projectName: 1 }),
  contactID: requiredFields<SiteContact>({ contactID: 1, name: 1, mobileNo: 1 }),
  contractTotalDistID: { ...requiredFields<TransportDistance>({ contractTotalDistID: 1, totalDist: 1 }), isDefault: 1 },
  carID: requiredFields<MixerCar>({ carID: 1, code: 1, state: 1 }),
  characteristicID: requiredFields<OrderFeature>({ characteristicID: 1 }),
  featureID: requiredFields<Feature>({ featureID: 1, name: 1, state: 1 }),
  strengthID: requiredFields<Grade>({ strengthID: 1, strengthNo: 1, state: 1 }),
  taskProportionSid: requiredFields<PrdTaskProportion>({ taskProportionSid: 1, mixerName: 1 }),
  sysMaterial: requiredFields<ProportionLine>({ sid: 1, material: 1, sysMaterial: 1 }),
  mixerID: requiredFields<Rmcplant>({ mixerID: 1, code: 1, name: 1, state: 1, index: 1 }),
  deviceMaintainNo: requiredFields<RepairTask>({
    sid: 1,
    deviceMaintainNo: 1,
    deviceSid: 1,
    createTime: 1,
    maintainType: 1,
    maintainPart: 1,
    state: 1,
  }),
  deviceNo: requiredFields<EquipmentDevice>({ sid: 1 }),
  requestNo: requiredFields<PurchaseDemand>({ sid: 1, state: 1, requestNo: 1, requestTime: 1 }),
  materialUseNum: requiredFields<UseReceipt>({ sid: 1, state: 1, materialUseNum: 1 }),
  backNum: requiredFields<BackReceipt>({ sid: 1, state: 1, backNum: 1 }),
  materialCode: { ...requiredFields<DemandedMaterial>({ sid: 1 }), materialTypeName: 1 },
  deliveryNo: requiredFields<MaterialReceipt>({
    sid: 1,
    deliveryNo: 1,
    plateNumber: 1,
    grossWeight: 1,
    tareWeight: 1,
    netWeight: 1,
    state: 1,
  }),
  srcLon: requiredFields<MaterialCar>({ plateNumber: 1, lon: 1, lat: 1 }),
  lon: requiredFields<CarPosition>({ lon: 1, lat: 1 }),
  order_number: requiredFields<SaleOrder>({ id: 1, order_number: 1, status: 1 }),
  product_id: requiredFields<SaleOrderProduct>({ id: 1, product_id: 1 }),
  order_dtl_number: requiredFields<TruckWeighing>({ order_dtl_number: 1, car_number: 1 }),
  batchId: requiredFields<LearingPicBatch>({ batchId: 1, sort: 1, createTime: 1 }),
  picture: { ...requiredFields<LearingPicRecord>({ picture: 1 }), id: 1 },
  screenResult: requiredFields<BatchStatistics>({}),
  sizeRange: requiredFields<StoneGradation>({ sizeRange: 1 }),
  size: requiredFields<StoneDistribution>({ size: 1 }),
  pore: requiredFields<ScreenLimit>({ pore: 1 }),
  quickResponseCodeID: requiredFields<QrcodeInfo>({
    quickResponseCodeID: 1,
    relationResourceId: 1,
    relationResourceType: 1,
  }),
  uri: {
    ...requiredFields<Attachment>({ name: 1, type: 1, uri: 1 }),
    ...requiredFields<StoredFile>({ filename: 1, uri: 1 }),
  },
  return: requiredFields<NavRoute>({ return: 1 }),
  job: requiredFields<JoinApplication>({ tenantName: 1, job: 1, state: 1, createTime: 1 }),
  tenantName: requiredFields<TenantListing>({ tid: 1, tenantName: 1 }),
  values: requiredFields<StatisticsRow>({ name: 1, start: 1 }),
}

/** Fields that all other objects keep: those of the response envelope and of small nested records. */
const COMMON_FIELDS = [
  'data',
  'list',
  'total',
  'code',
  'msg',
  'content',
  'jobId',
  'tenant_id',
  'tenant_name',
  'date',
  'sid',
  'taskSid',
  'type',
  'typeName',
  'state',
  'name',
  'quantity',
  'suspendReason',
  'strengthNo',
  'userID',
  'userName',
  'pumpID',
  'pumpmanID',
  'pipemanID',
  'mixerName',
]

/**
 * Sets all optional fields of a response to null, so that browser tests find screens that fail without them. In every
 * second row of a list, the nested records stay, but without their own optional fields.
 */
export function stripOptional(value: unknown, keepsNested = false): unknown {
  if (Array.isArray(value)) return value.map((row, index) => stripOptional(row, index % 2 === 1))
  // Settings, which have a field `key`, stay unchanged, because their values can be anything.
  if (!isRecord(value) || 'key' in value) return value
  const kind = Object.keys(REQUIRED_FIELDS).find((field) => field in value)
  const isRequired = (name: string) => (kind ? name in (REQUIRED_FIELDS[kind] ?? {}) : COMMON_FIELDS.includes(name))
  return Object.fromEntries(
    Object.entries(value).map(([name, member]) => {
      const isKept = isRequired(name) || ((keepsNested || !kind) && isRecord(member))
      return [name, isKept ? stripOptional(member, keepsNested) : null]
    }),
  )
}

function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}
