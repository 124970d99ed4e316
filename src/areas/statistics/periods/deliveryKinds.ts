import { HomeTiles } from '@/config/roles/homeTiles'
import type { RouteName } from '@/config/routeNames'
import { useStatiswaybillStore } from '@/store/modules/statiswaybill'
import type { Metric, StatisticsRow } from '@/store/records/statistics'
import type { ListQuery } from '@/store/types'
import { keepTwoDecimal } from '@/util/values'
import type { PeriodList } from './periodList'
import { formatDateRange, type Period } from './periods'

type Pair<T> = readonly [T, T]

/** Two values that are counted for each project or customer, and how their lists show them. */
export interface DeliveryKind extends Pick<PeriodList, 'title' | 'tile' | 'empty' | 'refresh' | 'append' | 'total'> {
  rows: () => readonly StatisticsRow[]
  /** Routes of the lists by project and by customer. */
  routes: Pair<RouteName> | readonly [RouteName]
  valueFields: Pair<Metric>
  formats: Pair<(value: number) => number>
  /** Titles of the values. Tapping a title sorts by its value. Without titles the list can't be sorted. */
  columns?: Pair<string>
  /** Requests only rows in which one of these values is above 0. */
  filterFields?: Pair<Metric>
  /** Shows the project's contract number below its name. */
  showsContractNo?: boolean
  cells: (first: number, second: number) => (string | number)[]
  headline: (first: string | number, second: string | number) => string
  /** Fetches the totals of the whole plant. By default they come from the plant's row for the period. */
  fetchTotals?: (period: Period, signal: AbortSignal) => Promise<StatisticsRow['values']>
}

export function deliveryKinds() {
  const lists = useStatiswaybillStore()

  const volumes: DeliveryKind = {
    title: '发货统计',
    tile: HomeTiles.waybillStatisBaseProject,
    empty: '暂没有发货信息！',
    refresh: lists.fetchStatisWaybillsForRefresh,
    append: lists.fetchStatisWaybillsForAppend,
    rows: () => lists.getAllStatisWaybill,
    total: () => lists.getStatisWaybillTotal,
    routes: ['waybillstatisbaseproject', 'waybillstatisbasecustomer'],
    valueFields: ['cubic-amount', 'delivery-count'],
    formats: [Math.round, Math.round],
    showsContractNo: true,
    cells: (volume, trucks) => [`${volume}方/${trucks}车`],
    headline: (volume, trucks) => `发货${volume}方${trucks}车`,
  }

  const delays = {
    formats: [keepTwoDecimal, (seconds) => keepTwoDecimal(seconds / 3600)],
    columns: ['车次', '时长'],
    cells: (times, hours) => [times, hours],
  } satisfies Partial<DeliveryKind>

  const waits: DeliveryKind = {
    ...delays,
    title: '压车统计',
    tile: HomeTiles.mixerWaitStatisBaseProject,
    empty: '暂没有压车信息！',
    refresh: lists.fetchAccumulatedWaybillsForRefresh,
    append: lists.fetchAccumulatedWaybillsForAppend,
    rows: () => lists.getAllAccumulatedWaybill,
    total: () => lists.getAccumulatedWaybillTotal,
    routes: ['mixerwaitstatisbaseproject', 'mixerwaitstatisbasecustomer'],
    valueFields: ['vehicle-accumulated-frequency', 'vehicle-accumulated-duration'],
    filterFields: ['vehicle-accumulated-duration', 'vehicle-accumulated-frequency'],
    headline: (times, hours) => `总计压车${times}次 时长${hours}小时`,
  }

  const interruptions: DeliveryKind = {
    ...delays,
    title: '断车统计',
    tile: HomeTiles.interruptedFeedStatisBaseProject,
    empty: '暂没有断车信息！',
    refresh: lists.fetchRuptWaybillsForRefresh,
    append: lists.fetchRuptWaybillsForAppend,
    rows: () => lists.getAllRuptWaybill,
    total: () => lists.getRuptWaybillTotal,
    routes: ['interruptedfeedstatisbaseproject', 'interruptedfeedstatisbasecustomer'],
    valueFields: ['supply-interrupted-frequency', 'supply-interrupted-duration'],
    filterFields: ['supply-interrupted-duration', 'supply-interrupted-frequency'],
    headline: (times, hours) => `总计断车${times}次 时长${hours}小时`,
  }

  const returns: DeliveryKind = {
    title: '剩退统计',
    tile: HomeTiles.returnAmountStatis,
    empty: '暂没有剩退信息！',
    refresh: lists.fetchReturnWaybillsForRefresh,
    append: lists.fetchReturnWaybillsForAppend,
    rows: () => lists.getAllReturnWaybill,
    total: () => lists.getReturnWaybillTotal,
    routes: ['returnamountstatis'],
    valueFields: ['return-amount', 'remain-amount'],
    formats: [keepTwoDecimal, keepTwoDecimal],
    columns: ['退料', '剩料'],
    filterFields: ['return-amount', 'remain-amount'],
    cells: (returned, remaining) => [`${returned}方`, `${remaining}方`],
    headline: (returned, remaining) => `总计退料${returned}方 剩料${remaining}方`,
    async fetchTotals(period, signal) {
      const reply = await lists.fetchAmount({ data: totalsQuery(period), signal })
      const { returnVolume, remainVolume } = reply.gatherResult ?? {}
      return { 'return-amount': returnVolume, 'remain-amount': remainVolume }
    },
  }
  return { volumes, waits, interruptions, returns }
}

/** Requests a single row, because the totals cover all rows anyway. */
function totalsQuery(period: Period) {
  return {
    skip: 0,
    limit: 1,
    select: { taskDetailCreateTime: 1, taskID: 1, taskNo: 1, projectName: 1, returnVolume: 1, remainVolume: 1 },
    filter: { 'taskDetailCreateTime@BETWEEN': formatDateRange(period) },
    gather: JSON.stringify(['returnVolume', 'remainVolume']),
  } satisfies ListQuery
}
