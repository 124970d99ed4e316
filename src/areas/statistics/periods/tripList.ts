import { HomeTiles } from '@/config/roles/homeTiles'
import { useStatisschedulerStore } from '@/store/modules/statisscheduler'
import type { VehicleStatisticsRow } from '@/store/records/statistics'
import type { ListQuery } from '@/store/types'
import { keepTwoDecimal } from '@/util/values'
import type { Column, Entry, Headline, PeriodList } from './periodList'
import { spanTexts, type Period } from './periods'

interface TripKind extends Pick<PeriodList, 'title' | 'tile' | 'empty' | 'views' | 'columns' | 'sort'> {
  /** Filter, totals and grouping of the request for a period. */
  query: (period: Period) => Pick<ListQuery, 'filter' | 'gather'> & { group: string }
  cells: (row: VehicleStatisticsRow) => Entry['cells']
  /** Units of the headline, in the order of its `sums`. */
  units: readonly string[]
  sums: (gathered: Record<string, number>, rows: number) => number[]
}

/** Creates the list of a period's trips, with their totals. */
export function tripList({ query, cells, units, sums, ...kind }: TripKind): PeriodList {
  const store = useStatisschedulerStore()
  const headlineOf = (figures: readonly (string | number)[]): Headline =>
    units.map((unit, at) => [figures[at] ?? '–', unit])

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
        headline: headlineOf(sums(gathered, store.getVehicleTotal ?? 0).map(keepTwoDecimal)),
      }
    },
    noHeadline: headlineOf([]),
  }
}

const figures: Column[] = [
  { title: '趟次', holds: 'figure', width: '2.8rem', sort: 'mixersSent' },
  { title: '公里数', holds: 'figure', width: '4rem', sort: 'totalDist' },
  { title: '油耗', holds: 'figure', width: '4rem', sort: 'oilConsumption' },
]
const car: Column = { title: '车号', holds: 'cutName', width: 'minmax(2em, 1fr)' }
const driver: Column = { title: '姓名', holds: 'cutName', width: 'minmax(3.1em, 1fr)' }

const trips = {
  title: '出车统计',
  tile: HomeTiles.vehicleStatisBaseVehicle,
  views: { 按车辆: 'vehiclestatisbasevehicle', 按司机: 'vehiclestatisbasedriver' },
  sort: '-mixersSent',
  /** All totals are 0 if there were no trips. */
  sums({ mixersSent = 0, totalDist = 0, oilConsumption = 0, cubicAmount = 0 }, rows) {
    const perUnit = (sum: number, count: number) => (mixersSent && count ? sum / count : 0)
    return [
      mixersSent,
      perUnit(oilConsumption, cubicAmount),
      perUnit(totalDist, rows),
      100 * perUnit(oilConsumption, totalDist),
    ]
  },
} satisfies Partial<TripKind>

function tripQuery(group: 'car' | 'driver'): TripKind['query'] {
  return (period) => ({
    filter: { 'createTime@BETWEEN': spanTexts(period) },
    group,
    gather: JSON.stringify(['cubicAmount', 'mixersSent', 'totalDist', 'oilConsumption']),
  })
}

function figuresOf({ mixersSent = 0, totalDist = 0, oilConsumption = 0 }: VehicleStatisticsRow): Entry['cells'] {
  return [mixersSent, keepTwoDecimal(totalDist), oilConsumption]
}

export const tripKinds = {
  byCar: {
    ...trips,
    empty: '暂没有出车信息！',
    columns: [car, driver, ...figures],
    query: tripQuery('car'),
    cells: (row) => [row.carNo ?? '', nameOf(row), ...figuresOf(row)],
    units: ['趟次', '升/方', '公里/车', '升/百公里'],
  },
  byDriver: {
    ...trips,
    empty: '暂没有货单信息！',
    columns: [driver, car, ...figures],
    query: tripQuery('driver'),
    cells: (row) => [nameOf(row), row.carNos?.join(',') ?? '', ...figuresOf(row)],
    units: ['趟次', '升/方', '公里/人', '升/百公里'],
  },
  /** Only the headline has fuel values, for the whole fleet. */
  fuel: {
    title: '油耗统计',
    // The fuel tile requires no right, so use the right to see the trips.
    tile: HomeTiles.vehicleStatisBaseVehicle,
    empty: '暂没有油耗信息！',
    columns: [car, driver, { title: '趟次', holds: 'figure', width: '4.2rem' }],
    sort: '-createTime',
    query: ({ start, end }) => ({
      filter: { createTime: [start, end] },
      group: JSON.stringify(['carID']),
      gather: JSON.stringify(['cubicAmount', 'mixersSent', 'distance', 'oilConsumption']),
    }),
    cells: (row) => [row.mixer?.carNo ?? '', nameOf(row), row.mixersSent ?? 0],
    units: ['趟次', '方', '公里', '升'],
    sums: ({ mixersSent = 0, cubicAmount = 0, distance = 0, oilConsumption = 0 }) =>
      [mixersSent, cubicAmount, distance, oilConsumption].map(Math.round),
  },
} satisfies Record<string, TripKind>

function nameOf({ driverName }: VehicleStatisticsRow): string {
  return [driverName].flat()[0] ?? ''
}
