import { mapRows, pick, stepsOf, type FieldTitles, type StepModel } from './tables'

interface WaybillStateRow extends StepModel {
  readonly label: string
  readonly color: string
  /** Title of the time that is shown in lists. */
  readonly timeTitle: string
  /** Fields that the detail page shows besides the common ones. */
  readonly fields: FieldTitles
}

const states = {
  ptds_waiting: {
    label: '排队中',
    color: 'color_waybill_status_queuing',
    timeTitle: '创建时间',
    step: 1,
    title: ['排队中', '运送中', '施工中', '回程中'],
    fields: {},
  },
  ptds_producing: {
    label: '装料中',
    color: 'color_waybill_status_loading',
    timeTitle: '生产时间',
    step: 1,
    title: ['装料中', '运送中', '施工中', '回程中'],
    fields: {},
  },
  ptds_delivering: {
    label: '运送中',
    color: 'color_waybill_status_delivering',
    timeTitle: '到达剩余',
    step: 2,
    title: ['加料完成', '运送中', '施工中', '回程中'],
    fields: { showTime2: '到达剩余', distance: '总距离', distanceLeft: '剩余距离' },
  },
  ptds_delaying: {
    label: '等待卸料',
    color: 'color_waybill_status_waiting',
    timeTitle: '到达时间',
    step: 3,
    title: ['加料完成', '运送完成', '等待卸料', '回程中'],
    fields: { showTime2: '到达时间' },
  },
  ptds_unloading: {
    label: '施工中',
    color: 'color_waybill_status_unloading',
    timeTitle: '开始卸料',
    step: 3,
    title: ['加料完成', '运送完成', '施工中', '回程中'],
    fields: { showTime1: '到达时间', showTime2: '开始卸料' },
  },
  ptds_returning: {
    label: '回程中',
    color: 'color_waybill_status_returning',
    timeTitle: '回厂剩余',
    step: 4,
    title: ['加料完成', '运送完成', '施工完成', '回程中'],
    fields: { showTime1: '回程时间', showTime2: '到厂剩余', distance: '总距离', distanceLeft: '剩余距离' },
  },
  ptds_completed: {
    label: '已完成',
    color: 'color_waybill_status_done',
    timeTitle: '完成时间',
    step: 5,
    title: ['加料完成', '运送完成', '施工完成', '已完成'],
    fields: { showTime1: '出厂时间', showTime2: '完成时间' },
  },
  ptds_cancelled: {
    label: '已取消',
    color: 'color_waybill_status_invalid',
    timeTitle: '取消时间',
    step: 5,
    title: ['-', '-', '-', '已取消'],
    fields: { showTime1: '出厂时间', showTime2: '取消时间' },
  },
} satisfies Record<string, WaybillStateRow>

export type WaybillState = keyof typeof states

/** Waybills whose truck is still on its trip, from the queue at the plant until it is back. */
export const OPEN_WAYBILL_STATES: readonly WaybillState[] = [
  'ptds_waiting',
  'ptds_producing',
  'ptds_delivering',
  'ptds_delaying',
  'ptds_unloading',
  'ptds_returning',
]
/** Waybills whose load has left the plant. */
export const SENT_WAYBILL_STATES: readonly WaybillState[] = [
  'ptds_delivering',
  'ptds_delaying',
  'ptds_unloading',
  'ptds_returning',
  'ptds_completed',
]

const commonFields = {
  taskDetailNo: '发货编号',
  constructionSite: '施工部位',
  strengthNo: '强度标号',
  points: '同时施工点数',
  pourWay: '浇筑方式',
  pumpInfoDisp: '泵信息',
  totalVolumeDisp: '发货方量',
}

export const WAYBILL_STATE_NAMES = {
  ...pick(states, 'label'),
  // Titles of steps, not states.
  loadingFinished: '加料完成',
  deliveringFinished: '运送完成',
  unloadingFinished: '施工完成',
  returningFinished: '回厂完成',
  none: '-',
} as const
export const WAYBILL_STATE_COLORS = pick(states, 'color')
export const WAYBILL_STATE_STEPS = stepsOf(states)
export const WAYBILL_TIME_TITLES = pick(states, 'timeTitle')
type KeysOf<T> = T extends unknown ? keyof T & string : never
/** A field of the waybill's detail page. */
type WaybillField = keyof typeof commonFields | KeysOf<(typeof states)[WaybillState]['fields']>

export const WAYBILL_FIELD_TITLES = mapRows(states, ({ fields }): FieldTitles<WaybillField> => ({
  ...commonFields,
  ...fields,
}))
