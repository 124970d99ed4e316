import { archiveOf } from './archive'
import { DAY_MS } from './clock'
import type { Order, Waybill } from './plantTypes'
import type { World } from './world'

export type Period = 'hourly' | 'daily' | 'monthly' | 'yearly'

interface StatisticsQuery {
  tid: string
  /** How to group the rows: "g" for the whole plant, or "project", "driver" and so on, with a row for each of them. */
  obj: string
  /** Id of a single project, driver and so on; all if absent. */
  objectID?: string
  period: Period
  /** Start and end in Unix milliseconds; the end is exclusive. */
  from: number
  to: number
}

interface StatisticsRow {
  name: string
  start: string
  objectID: string
  values: Record<string, number>
}

/** Sums up statistics by period and object. Periods without events have no row. */
export function countStatistics(world: World, query: StatisticsQuery): StatisticsRow[] {
  const { period, from, to, objectID } = query
  const rows = new Map<string, StatisticsRow>()
  for (const { time, objects, values } of eventsOf(world, query)) {
    if (!(time >= from && time < to)) continue
    const name = formatPeriod(time, period)
    for (const object of objects) {
      if (objectID !== undefined && object !== objectID) continue
      const key = `${name} ${object}`
      const row = rows.get(key) ?? { name, start: getPeriodStart(name), objectID: object, values: {} }
      for (const [metric, value] of Object.entries(values))
        row.values[metric] = (row.values[metric] ?? 0) + (value || 0)
      rows.set(key, row)
    }
  }
  const sortedRows = [...rows.values()].sort((one, other) => (one.name < other.name ? -1 : 1))
  for (const { values } of sortedRows) {
    if (values['plant-utilization']) values['plant-utilization'] /= DAYS_PER_PERIOD[period]
    for (const [metric, value] of Object.entries(values)) values[metric] = Number(value.toFixed(4))
  }
  return sortedRows
}

/** An event and the values that it adds to the statistics. */
interface Event {
  time: number
  objects: readonly string[]
  values: Record<string, number>
}

function eventsOf(world: World, { tid, obj }: StatisticsQuery): Event[] {
  const events: Event[] = []
  const add = (time: string | undefined, objects: readonly string[], values: Event['values']): void => {
    if (time && objects.length > 0) events.push({ time: Date.parse(time), objects, values })
  }
  const lineCount = world.mixingLines.rows.filter((line) => line.tid === tid).length || 1
  const ofPlant = <T extends { tid: string }>(rows: T[]): T[] => rows.filter((row) => row.tid === tid)
  const waybills = ofPlant(world.waybills.rows).filter(({ state }) => state !== 'ptds_cancelled')
  for (const waybill of waybills) {
    add(waybill.endProductionTime, getObjectIDs(world, obj, waybill), getLoadValues(waybill, lineCount))
  }
  for (const { time, contractID, seconds } of interruptionsOf(waybills)) {
    const values = { 'supply-interrupted-frequency': 1, 'supply-interrupted-duration': seconds }
    add(time, getObjectIDs(world, obj, { contractID }), values)
  }
  for (const order of world.orders.rows) {
    if (order.tid !== tid || order.state === 'pts_cancelled') continue
    const plan = { 'estimated-cubic-amount': order.scheduledCa ?? 0, 'scheduled-order-count': 1 }
    add(order.arrangeTime, getObjectIDs(world, obj, order), plan)
  }
  for (const { state, updateTime, pumpmans = [] } of obj === 'pumpman' ? ofPlant(world.pumpTasks.rows) : []) {
    const crew = state === 'ppts_done' ? pumpmans.map(({ pumpmanID }) => pumpmanID) : []
    add(updateTime, crew, { 'done-pumpman-task-count': 1 })
  }
  for (const { state, updateTime, pipemans = [] } of obj === 'pipeman' ? ofPlant(world.pipeTasks.rows) : []) {
    const crew = state === 'ppts_done' ? pipemans.map(({ pipemanID }) => pipemanID) : []
    add(updateTime, crew, { 'done-pipeman-task-count': 1 })
  }
  if (obj === 'driver') {
    for (const bill of world.auxiliaryBills.rows) {
      const isDone = bill.tid === tid && bill.state === 'pas_done'
      if (isDone) add(bill.updateTime, [bill.driverID], { 'done-driver-auxiliary-task-count': 1 })
    }
  }
  const archived = archiveOf(world, tid).hours.map((hour) => ({ ...hour, objects: getObjectIDs(world, obj, hour) }))
  return [...archived, ...events]
}

/** Seconds that a truck may wait at a site before it counts as delayed. */
const MAX_WAIT_SECONDS = 20 * 60
/** Seconds without a truck after which the supply of a site counts as interrupted. */
const INTERRUPTION_SECONDS = 5 * 60

function getLoadValues(waybill: Waybill, lineCount: number): Event['values'] {
  const { totalVolume, pourWay, signVolume, surplusVolume, returnReason } = waybill
  const waitingSeconds = secondsBetween(waybill.arriveTime, waybill.startUnloadTime)
  const isDelayed = waitingSeconds > MAX_WAIT_SECONDS
  return {
    'delivery-count': 1,
    'cubic-amount': totalVolume,
    'valid-cubic-amount': signVolume,
    'manufactured-cubic-amount': totalVolume,
    'manufactured-pump-cubic-amount': pourWay === 'ptpw_pumping' ? totalVolume : 0,
    'return-amount': returnReason === LEFT_OVER ? 0 : surplusVolume,
    'remain-amount': returnReason === LEFT_OVER ? surplusVolume : 0,
    'vehicle-accumulated-frequency': isDelayed ? 1 : 0,
    'vehicle-accumulated-duration': isDelayed ? waitingSeconds : 0,
    'plant-utilization':
      (secondsBetween(waybill.startProductionTime, waybill.endProductionTime) * 1000) / DAY_MS / lineCount,
  }
}

/** Finds the gaps in which an order waited for its next truck. Gaps of half a day or more don't count. */
function interruptionsOf(waybills: Waybill[]): { time: string; contractID: string; seconds: number }[] {
  const previousEnds = new Map<string, string>()
  return waybills.flatMap(({ taskID, contractID, arriveTime: time, endUnloadTime = '' }) => {
    const previousEnd = previousEnds.get(taskID)
    if (endUnloadTime > (previousEnd ?? '')) previousEnds.set(taskID, endUnloadTime)
    const seconds = secondsBetween(previousEnd, time)
    return time && seconds > INTERRUPTION_SECONDS && seconds < DAY_MS / 2000 ? [{ time, contractID, seconds }] : []
  })
}

/**
 * Return reason for concrete that the site didn't need. It counts as `remain-amount`, all other surplus as
 * `return-amount`.
 */
export const LEFT_OVER = '现场余料'

function getObjectIDs(world: World, obj: string, record: Waybill | Order | { contractID: string }): readonly string[] {
  const project = world.projects.find(record.contractID)
  switch (obj) {
    case 'g':
      return ['']
    case 'project':
      return record.contractID ? [record.contractID] : []
    case 'customer':
      return project ? [project.customerID] : []
    case 'salesman':
      return project?.salesman.map(({ userID }) => userID) ?? []
    case 'driver':
      return 'driverID' in record ? [record.driverID] : []
    case 'pumpman':
      return 'pumpmanID' in record && record.pumpmanID ? [record.pumpmanID] : []
    default:
      return []
  }
}

function secondsBetween(from: string | undefined, to: string | undefined): number {
  return from && to ? (Date.parse(to) - Date.parse(from)) / 1000 : 0
}

const UTC_OFFSET_MS = 8 * 3_600_000

/** Length of each period in days, to convert a share of a day into a share of the period. */
const DAYS_PER_PERIOD: Readonly<Record<Period, number>> = { hourly: 1 / 24, daily: 1, monthly: 30, yearly: 365 }

const NAME_LENGTHS: Readonly<Record<Period, number>> = { hourly: 13, daily: 10, monthly: 7, yearly: 4 }

/** Returns the name of a period, such as "2024-05-20 14" for an hour. */
export function formatPeriod(time: number, period: Period): string {
  return new Date(time + UTC_OFFSET_MS).toISOString().slice(0, NAME_LENGTHS[period]).replace('T', ' ')
}

function getPeriodStart(name: string): string {
  const [date = '', hour = '00'] = name.split(' ')
  return `${`${date}-01-01`.slice(0, 10)}T${hour}:00:00+08:00`
}
