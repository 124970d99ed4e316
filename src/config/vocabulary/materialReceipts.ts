import { mapRows, type FieldTitles, type StepModel } from './tables'

/** The states of a material receipt: a delivery of raw material to the plant. */
export const MATERIAL_RECEIPT_STATE_NAMES = {
  mrs_signing: '待审核',
  mrs_not_pass: '审核未通过',
  mrs_transportation: '运输中',
  mrs_waiting: '等待中',
  mrs_unloading: '卸料中',
  mrs_back: '返程中',
  mrs_completed: '已完成',
} as const

export type MaterialReceiptState = keyof typeof MATERIAL_RECEIPT_STATE_NAMES

/** Name, color and picture of each state in lists. */
export const MATERIAL_RECEIPT_LABELS: Readonly<
  Record<MaterialReceiptState, { name: string; tintColor: string; picture: string }>
> = {
  mrs_signing: label('待审核', 'green', 'queuing'),
  mrs_not_pass: label('未通过', 'red', 'invalid'),
  mrs_transportation: label('运输中', '#07f', 'delivering'),
  mrs_waiting: label('等待中', '#07f', 'waiting'),
  mrs_unloading: label('卸料中', '#fb6b4c', 'unloading'),
  mrs_back: label('返程中', '#07f', 'returning'),
  mrs_completed: label('已完成', '#909090', 'done'),
}

function label(name: string, tintColor: string, picture: string) {
  return { name, tintColor, picture: `/imgs/svg/icon_waybill_${picture}.svg` }
}

const inTransitSteps = ['运输中', '等待中', '卸料中', '返程中']

/** Receipts that the plant has not approved have no progress to show. */
export const MATERIAL_RECEIPT_STEPS: Readonly<Partial<Record<MaterialReceiptState, StepModel>>> = {
  mrs_transportation: { step: 1, title: inTransitSteps },
  mrs_waiting: { step: 2, title: inTransitSteps },
  mrs_unloading: { step: 3, title: inTransitSteps },
  mrs_back: { step: 4, title: inTransitSteps },
  mrs_completed: { step: 5, title: ['运输完成', '排队完成', '卸料完成', '回厂完成'] },
}

/** Titles of the weights that the plant's own weighbridge has already measured in each state. */
const weighbridgeTitles: Partial<Record<MaterialReceiptState, FieldTitles>> = {
  mrs_unloading: { mixerGrossWeight: '过磅毛重' },
  mrs_back: { mixerTareWeight: '过磅皮重', mixerGrossWeight: '过磅毛重', mixerNetWeight: '过磅净重' },
  mrs_completed: { mixerTareWeight: '过磅皮重', mixerGrossWeight: '过磅毛重', mixerNetWeight: '过磅净重' },
}

export const MATERIAL_RECEIPT_FIELD_TITLES = mapRows(MATERIAL_RECEIPT_STATE_NAMES, (_, state): FieldTitles => ({
  batchNumber: '发货批号',
  deliveryNo: '发货编号',
  customer: '客户名称',
  materialSpeciesContent: '货物类型',
  materialName: '货物名称',
  driverName: '司机',
  plateNumber: '车牌号',
  ...(state in weighbridgeTitles && { inventoryName: '卸料仓位' }),
  tareWeight: '出厂皮重',
  grossWeight: '出厂毛重',
  netWeight: state === 'mrs_signing' ? '货物净重' : '出厂净重',
  ...weighbridgeTitles[state],
  stateContent: '状态',
  deliveryTime: '出厂时间',
  ...(state === 'mrs_completed' ? { updateTime: '到达时间' } : { distance: '估计运距' }),
}))

/* Fields that the cards of several states have in common. */
const driverAndWeight = { driverName: '司机', netWeight: '出厂净重' }
const departureTime = { deliveryTime: '出发时间' }
const driverAndStorage = { driverName: '司机', inventoryName: '卸料仓位' }
const bothNetWeights = { netWeight: '出厂净重', mixerNetWeight: '过磅净重' }

/** The fields of a receipt that lists show. */
export const MATERIAL_RECEIPT_CARD_TITLES: Readonly<Record<MaterialReceiptState, FieldTitles>> = {
  mrs_signing: { ...driverAndWeight, createTime: '创建时间', deliveryTime: '预计出发' },
  mrs_not_pass: { ...driverAndWeight, createTime: '创建时间', deliveryTime: '预计出发' },
  mrs_transportation: { ...driverAndWeight, ...departureTime, estimatedArrivalTime: '预计到达' },
  mrs_waiting: { ...driverAndWeight, ...departureTime, updateTime: '到达时间' },
  mrs_unloading: {
    ...driverAndStorage,
    isWarehousing: '是否爆仓',
    netWeight: '出厂净重',
    ...departureTime,
    updateTime: '到达时间',
  },
  mrs_back: { ...driverAndStorage, ...bothNetWeights, ...departureTime, returnTime: '预计到达' },
  mrs_completed: { ...driverAndStorage, ...bothNetWeights, ...departureTime, updateTime: '到达时间' },
}
