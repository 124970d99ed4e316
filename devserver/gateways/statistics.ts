import { listRows, recordOf, type Fields } from '../query'
import { GatewayError, route, text, type Route, type SignedInCall } from '../route'
import { archiveOf, type EarlierTrips } from '../world/archive'
import type { Waybill } from '../world/plantTypes'
import { countStatistics, LEFT_OVER, type Period } from '../world/statistics'
import type { World } from '../world/world'
import { getPlantRecords } from './plantRecords'

export const statistics: Route[] = [
  route('GET', 'STATIS_URL', (call) => {
    const { obj, objectID, period, range, start, end, ...conditions } = recordOf(call.query.filter)
    if (!isPeriod(period)) throw new GatewayError('period error')
    const rows = countStatistics(call.world, {
      tid: call.session.tid,
      obj: text(obj),
      // "g" stands for the whole plant, which needs no id. Without an id, salesmen get their own statistics.
      objectID: obj === 'g' ? undefined : obj === 'salesman' && !objectID ? call.user.id : optionalText(objectID),
      period,
      ...getTimeRange(call.world, period, { range, start, end }),
    })
    return listRows(rows, { ...call.query, filter: conditions })
  }),

  route('GET', 'STATIS_WAYBILLS_URL', (call) => {
    const { filter, group, ...page } = call.query
    const trips = [...archiveOf(call.world, call.session.tid).trips, ...getDepartedWaybills(call)]
    // The fuel statistics send `group` as a list, and expect other fields than the trip statistics.
    if (Array.isArray(group)) return listRows(groupByTruck(trips, recordOf(filter).createTime), page)
    const matchingTrips = listRows(trips, { filter, limit: -1 }).data
    return listRows(groupTrips(matchingTrips, group === 'driver' ? 'driverName' : 'carNo'), page)
  }),

  route('GET', 'PRD_REMAIN_URL', (call) => listRows(listReturns(call), call.query)),
]

const rangeOfPeriod = { hourly: 'day', daily: 'day', monthly: 'month', yearly: 'year' } as const

function isPeriod(value: unknown): value is Period {
  return typeof value === 'string' && value in rangeOfPeriod
}

/**
 * Returns the requested time range, by default the current day, month or year. Without an end, it lasts until the day,
 * month or year of its start is over.
 */
function getTimeRange({ clock }: World, period: Period, { range, start, end }: Fields): { from: number; to: number } {
  const span = range === 'day' || range === 'month' || range === 'year' ? range : rangeOfPeriod[period]
  const begin = Number(start) > 0 ? Number(start) * 1000 : clock.now().getTime()
  const [year = 0, month = 0, day = 0] = new Date(begin + UTC_OFFSET_MS)
    .toISOString()
    .slice(0, 10)
    .split('-')
    .map(Number)
  const getMidnight = (y: number, m: number, d: number): number => Date.UTC(y, m - 1, d) - UTC_OFFSET_MS
  const [from, to] = {
    day: [getMidnight(year, month, day), getMidnight(year, month, day + 1)],
    month: [getMidnight(year, month, 1), getMidnight(year, month + 1, 1)],
    year: [getMidnight(year, 1, 1), getMidnight(year + 1, 1, 1)],
  }[span] as [number, number]
  return { from: Number(start) > 0 ? begin : from, to: Number(end) > 0 ? Number(end) * 1000 : to }
}

const UTC_OFFSET_MS = 8 * 3_600_000

function optionalText(value: unknown): string | undefined {
  return value === undefined ? undefined : text(value)
}

interface TripRow {
  carNo: string
  carNos: string[]
  driverName: string
  mixersSent: number
  totalDist: number
  oilConsumption: number
  cubicAmount: number
}

/** One trip, or all trips of a truck on a day. */
type Trip = Pick<Waybill, 'createTime' | 'carNo' | 'driverID' | 'driverName' | 'distance' | 'totalVolume'> &
  Partial<EarlierTrips>

/** Sums trips up by truck or by driver. */
function groupTrips(trips: readonly Trip[], groupField: 'carNo' | 'driverName'): TripRow[] {
  const rows = new Map<string, TripRow>()
  for (const { carNo, driverName = '', distance, totalVolume, trips: count = 1, ...trip } of trips) {
    const key = groupField === 'carNo' ? carNo : trip.driverID
    const row = rows.get(key) ?? createTripRow(carNo, driverName)
    // To the site and back. A truck uses 0.42 litres per kilometre, and 0.15 litres per cubic metre of concrete.
    const kilometres = distance * 2
    if (!row.carNos.includes(carNo)) row.carNos.push(carNo)
    row.mixersSent += count
    row.totalDist = Number((row.totalDist + kilometres).toFixed(2))
    row.oilConsumption = Number((row.oilConsumption + kilometres * 0.42 + totalVolume * 0.15).toFixed(2))
    row.cubicAmount += totalVolume
    rows.set(key, row)
  }
  return [...rows.values()]
}

function createTripRow(carNo: string, driverName: string): TripRow {
  return { carNo, carNos: [], driverName, mixersSent: 0, totalDist: 0, oilConsumption: 0, cubicAmount: 0 }
}

/** Sums trips up by truck, with all its drivers. `period` is a list of two Unix times. The second one is exclusive. */
function groupByTruck(trips: readonly Trip[], period: unknown): object[] {
  const [from, to] = Array.isArray(period) ? period.map((seconds) => Number(seconds) * 1000) : []
  const tripsInPeriod = trips.filter(({ createTime }) => {
    const time = Date.parse(createTime)
    return time >= (from ?? 0) && time < (to ?? Infinity)
  })
  return groupTrips(tripsInPeriod, 'carNo').map(({ carNo, totalDist, ...row }) => {
    const truckTrips = tripsInPeriod.filter((trip) => trip.carNo === carNo)
    return {
      ...row,
      mixer: { carNo },
      driverName: [...new Set(truckTrips.map(({ driverName }) => driverName))],
      distance: totalDist,
      createTime: truckTrips.at(-1)?.createTime,
    }
  })
}

/**
 * Returns the waybills whose trucks have left the plant. Their `createTime` is the time of departure, because all
 * statistics count a load on the day on which it leaves.
 */
function getDepartedWaybills(call: SignedInCall): Waybill[] {
  return getPlantRecords(call, call.world.waybills).flatMap((waybill) => {
    const { endProductionTime: createTime, state } = waybill
    return createTime && state !== 'ptds_cancelled' ? { ...waybill, createTime } : []
  })
}

/** Lists the concrete that came back from the sites. */
function listReturns(call: SignedInCall): object[] {
  const archivedReturns = archiveOf(call.world, call.session.tid).hours.flatMap(({ time, contractID, values }) => {
    const returnVolume = values['return-amount']
    const { projectName } = call.world.projects.find(contractID) ?? {}
    const taskDetailCreateTime = new Date(time).toISOString()
    return returnVolume ? [{ projectName, taskDetailCreateTime, returnVolume, remainVolume: 0 }] : []
  })
  const loads = getDepartedWaybills(call).filter(({ surplusVolume }) => surplusVolume > 0)
  return [
    ...archivedReturns,
    ...loads.map(({ taskID, projectName, createTime, surplusVolume, returnReason }) => ({
      taskID,
      taskNo: call.world.orders.find(taskID)?.taskNo,
      projectName,
      taskDetailCreateTime: createTime,
      returnVolume: returnReason === LEFT_OVER ? 0 : surplusVolume,
      remainVolume: returnReason === LEFT_OVER ? surplusVolume : 0,
    })),
  ]
}
