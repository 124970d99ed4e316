import { OrderTables } from '@/config/vocabulary/orders'
import { useFeatureStore } from '@/store/modules/feature'
import { useLoginStore } from '@/store/modules/login'
import { useRmcplantsStore } from '@/store/modules/rmcplants'
import type { Order } from '@/store/records/order'
import { IsoDateUtil } from '@/util/isoDateUtil'
import { withUnit } from '@/util/values'
import { getChanges } from '../record/getChanges'
import type { SimpleInfo, SimpleInfoRow } from '../record/KroShowSimpleInfo.vue'
import type { Change } from '../record/RecordChanges.vue'
import { bookTime } from './bookingPeriods'
import { deliveryTerms, mixingLineCodes, orderTerms } from './orderFields'
import { funcGetPourTypeDispName } from './pourWays'

/** Returns the summary of an order for a form: the fields that identify it, followed by `rows`. */
export function orderSummary(order: Order, rows: readonly SimpleInfoRow[]): SimpleInfo {
  return {
    title: order.projectName,
    props: [
      { title: '订单编号', value: order.taskNo },
      { title: '施工部位', value: order.constructionSite },
      { title: '浇筑方式', value: funcGetPourTypeDispName(order.pourWay) },
      { title: '强度标号', value: order.strengthNo },
      ...rows,
    ],
  }
}

export function bookedRows({ estimatedTime, etCustomerEnd, estimatedVolume, targetVolume }: Order): SimpleInfoRow[] {
  return [
    { title: '预约开盘时间', value: bookTime(estimatedTime, etCustomerEnd) },
    volumeRow('预约供货方量', estimatedVolume),
    speedRow('预约供货速度', targetVolume),
  ]
}

/** Returns the values that the salesman has approved, if they differ from those that the customer has booked. */
export function approvedRows(order: Order): SimpleInfoRow[] {
  const { etSalesmanBegin, etSalesmanEnd, ecaSalesman, ecphSalesman } = order
  const booked = bookedRows(order)
  return [
    { title: '审核开盘时间', value: bookTime(etSalesmanBegin, etSalesmanEnd) },
    volumeRow('审核供货方量', ecaSalesman || undefined),
    speedRow('审核供货速度', ecphSalesman || undefined),
  ].filter(({ value }, index) => value && value !== booked[index]?.value)
}

export function arrangedRows({ arrangeTime, scheduledCa, scheduledEcph }: Order): SimpleInfoRow[] {
  return [
    { title: '安排开盘时间', value: IsoDateUtil.time2LocalTime(arrangeTime) },
    volumeRow('安排供货方量', scheduledCa),
    speedRow('安排供货速度', scheduledEcph),
  ]
}

/**
 * Returns the fields of an order that `confirmUnchanged` compares before the user's decision is sent. The names of the
 * features are left out, because they may load later. A finished mix design does not count as a change.
 */
export function getComparedOrderFields(order: Order) {
  const state = order.state === 'pts_progressing' ? 'pts_proportioning' : order.state
  return { ...orderTerms({ ...order, state }, []), features: order.prdTaskCharacteristic, state }
}

const CHANGE_TITLES = {
  stateCN: '订单状态',
  reported: '累计报方',
  ...OrderTables.COMP_ORDER_INFO_TITLES_ALL,
  place: '坐标位置',
}
/** Fields that customers do not see. */
const OFFICE_TITLES = { distances: '运距', defaultDistance: '默认运距', priority: '优先级' }

/** Returns the differences between two versions of an order. */
export function orderChanges(before: Order, now: Order): Change[] {
  const features = useFeatureStore().getFeatures
  const mixingLines = useRmcplantsStore().getAllRmcplants
  const termsOf = (order: Order) => ({
    ...orderTerms(order, features),
    ...deliveryTerms(order),
    rmcplants: mixingLineCodes(order, mixingLines),
    priority: order.priority,
    reported: withUnit(order.reportCa, '方'),
  })
  const isCustomer = useLoginStore().getUserRoleGroup?.name === 'customer'
  const titles = { ...CHANGE_TITLES, ...(isCustomer ? {} : OFFICE_TITLES) }
  return getChanges(titles, termsOf(before), termsOf(now))
}

export function volumeRow(title: string, volume: number | undefined): SimpleInfoRow {
  return { title, value: volume == null ? '' : `${volume}方` }
}

export function speedRow(title: string, speed: number | undefined): SimpleInfoRow {
  return { title, value: speed == null ? '' : `${speed}方/小时` }
}

/** Returns rows with bars. A full bar is the larger of the arranged and the reported volume. */
export function volumeBars(
  { reportCa, scheduledCa }: Order,
  rows: readonly (readonly [title: string, volume: number | undefined, color: string])[],
): SimpleInfoRow[] {
  const scale = Math.max(reportCa ?? 0, scheduledCa ?? 0)
  return rows.map(([title, volume = 0, color]) => ({
    ...volumeRow(title, volume),
    graph: { visible: true, type: 'rect', length: `${scale ? (volume / scale) * 100 : 0}%`, color },
  }))
}
