import { HomeTiles } from '@/config/roles/homeTiles'
import { useStatisschedulerStore } from '@/store/modules/statisscheduler'
import type { VehicleStatisticsRow } from '@/store/records/statistics'
import type { ListQuery } from '@/store/types'
import { keepTwoDecimal } from '@/util/values'
import type { Column, Entry, Headline, PeriodList } from './periodList'
import { formatDateRange, type Period } from './periods'

interface TripKind extends Pick<PeriodList, 'title' | 'tile' | 'empty' | 'views' | 'columns' | 'sort'> {
  /** Filter, totals and grouping of the request for a period. */
  query: (period: Period) => Pick<ListQuery, 'filter' | 'gather'> & { group: string }
  cells: (row: VehicleStatisticsRow) => Entry['cells']
  /** Units of the headline, in the order of `getTotals`. */
  units: readonly string[]
  getTotals: (gathered: Record<string, number>, rowCount: number) => number[]
}

/** Creates the list of a period's trips by truck or driver, with the totals. */
export function tripList({ query, cells, units, getTotals, ...kind }: TripKind): PeriodList {
  const store = useStatisschedulerStore()
  const toHeadline = (values: readonly (string | number)[]): Headline =>
    units.map((unit, index) => [values[index] ?? '–', unit])

  return {
    ...kind,
    query: (period, sort) => ({ sort, ...query(period) }),
    refresh: store.fetchVehiclesForRefresh,
    append: store.fetchVehiclesForAppend,
    loaded: () => store.getAllVehicle.length,
    total: () => store.getVehicleTotal,
    async read() {
      const gathered = store.getVehicleGatherResult ?? {}
      return {
        entries: store.getAllVehicle.map((row) => ({ cells: cells(row) })),
        headline: toHeadline(getTotals(gathered, store.getVehicleTotal ?? 0).map(keepTwoDecimal)),
      }
    },
    placeholderHeadline: toHeadline([]),
  }
}

const valueColumns: Column[] = [
  { title: '趟次', type: 'value', width: '2.8rem', sort: 'mixersSent' },
  { title: '公里数', type: 'value', width: '4rem', sort: 'totalDist' },
  { title: '油耗', type: 'value', width: '4rem', sort: 'oilConsumption' },
]
const carColumn: Column = { title: '车号', type: 'truncatedName', width: 'minmax(2em, 1fr)' }
const driverColumn: Column = { title: '姓名', type: 'truncatedName', width: 'minmax(3.1em, 1fr)' }

const trips = {
  title: '出车统计',
  tile: HomeTiles.vehicleStatisBaseVehicle,
  views: { 按车辆: 'vehiclestatisbasevehicle', 按司机: 'vehiclestatisbasedriver' },
  sort: '-mixersSent',
  /** All totals are 0 if there were no trips. */
  getTotals({ mixersSent = 0, totalDist = 0, oilConsumption = 0, cubicAmount = 0 }, rowCount) {
    const ratio = (total: number, count: number) => (mixersSent && count ? total / count : 0)
    return [
      mixersSent,
      ratio(oilConsumption, cubicAmount),
      ratio(totalDist, rowCount),
      100 * ratio(oilConsumption, totalDist),
    ]
  },
} satisfies Partial<TripKind>

function tripQuery(group: 'car' | 'driver'): TripKind['query'] {
  return (period) => ({
    filter: { 'createTime@BETWEEN': formatDateRange(period) },
    group,
    gather: JSON.stringify(['cubicAmount', 'mixersSent', 'totalDist', 'oilConsumption']),
  })
}

function getValueCells({ mixersSent = 0, totalDist = 0, oilConsumption = 0 }: VehicleStatisticsRow): Entry['cells'] {
  return [mixersSent, keepTwoDecimal(totalDist), oilConsumption]
}

export const tripKinds = {
  byCar: {
    ...trips,
    empty: '暂没有出车信息！',
    columns: [carColumn, driverColumn, ...valueColumns],
    query: tripQuery('car'),
    cells: (row) => [row.carNo ?? '', getDriverName(row), ...getValueCells(row)],
    units: ['趟次', '升/方', '公里/车', '升/百公里'],
  },
  byDriver: {
    ...trips,
    empty: '暂没有货单信息！',
    columns: [driverColumn, carColumn, ...valueColumns],
    query: tripQuery('driver'),
    cells: (row) => [getDriverName(row), row.carNos?.join(',') ?? '', ...getValueCells(row)],
    units: ['趟次', '升/方', '公里/人', '升/百公里'],
  },
  /** Only the headline has fuel values, for the whole fleet. */
  fuel: {
    title: '油耗统计',
    // The tile for fuel statistics requires no right, but their page requires the right to the trip statistics.
    tile: HomeTiles.vehicleStatisBaseVehicle,
    empty: '暂没有油耗信息！',
    columns: [carColumn, driverColumn, { title: '趟次', type: 'value', width: '4.2rem' }],
    sort: '-createTime',
    // This form of the request takes a list as `group` and Unix seconds as times, and its rows have some other fields.
    query: ({ start, end }) => ({
      filter: { createTime: [start, end] },
      group: JSON.stringify(['carID']),
      gather: JSON.stringify(['cubicAmount', 'mixersSent', 'distance', 'oilConsumption']),
    }),
    cells: (row) => [row.mixer?.carNo ?? '', getDriverName(row), row.mixersSent ?? 0],
    units: ['趟次', '方', '公里', '升'],
    getTotals: ({ mixersSent = 0, cubicAmount = 0, distance = 0, oilConsumption = 0 }) =>
      [mixersSent, cubicAmount, distance, oilConsumption].map(Math.round),
  },
} satisfies Record<string, TripKind>

function getDriverName({ driverName }: VehicleStatisticsRow): string {
  return [driverName].flat()[0] ?? ''
}
