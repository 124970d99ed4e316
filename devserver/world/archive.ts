import type { Car } from './plantTypes'
import { HOME_PLANT } from './seed/tenants'
import type { World } from './world'

const HOUR = 3_600_000
const UTC_OFFSET_MS = 8 * HOUR

/** A plant's production in one hour, in the time before its first waybill. All of it went to one site. */
interface Hour {
  time: number
  contractID: string
  values: Record<string, number>
}

/** All trips of a truck on one day, in the time before the plant's first waybill. */
export interface EarlierTrips {
  createTime: string
  carNo: string
  driverID: string
  driverName: string
  /** Sum of the one-way distances in kilometres. */
  distance: number
  totalVolume: number
  trips: number
}

interface Archive {
  hours: readonly Hour[]
  trips: readonly EarlierTrips[]
}

/** Archives by world and plant. They never change, so each is created only once. */
const archives = new WeakMap<World, Map<string, Archive>>()

/** Returns the generated history of a plant, from the time before its first waybill. */
export function archiveOf(world: World, tid: string): Archive {
  const plantArchives = archives.get(world) ?? new Map<string, Archive>()
  archives.set(world, plantArchives)
  let archive = plantArchives.get(tid)
  if (!archive) {
    const hours = createProduction(world, tid, tid === HOME_PLANT ? 1 : 0.6)
    archive = { hours, trips: createTrips(world, tid, hours) }
    plantArchives.set(tid, archive)
  }
  return archive
}

/**
 * Returns the end of a plant's archive: the start of the simulation at the home plant, and the first load at others, or
 * the current time if there is none.
 */
function getArchiveEnd(world: World, tid: string): number {
  if (tid === HOME_PLANT) return world.plantSimulation.start
  const loadTimes = world.waybills.rows.flatMap((row) =>
    row.tid === tid ? [Date.parse(row.endProductionTime ?? '')] : [],
  )
  return Math.min(world.clock.now().getTime(), ...loadTimes.filter(Boolean))
}

/** Generates a plant's hourly production since January of last year, multiplied by `scale`. */
function createProduction(world: World, tid: string, scale: number): Hour[] {
  const end = getArchiveEnd(world, tid)
  const sites = world.projects.rows.filter(
    (project) => project.tid === tid && Date.parse(project.createTime) < world.plantSimulation.start,
  )
  const year = new Date(end + UTC_OFFSET_MS).getUTCFullYear()
  const hours: Hour[] = []
  for (let time = Date.UTC(year - 1, 0, 1) - UTC_OFFSET_MS; time + HOUR <= end; time += HOUR) {
    const local = new Date(time + UTC_OFFSET_MS)
    const [hour, day, month] = [local.getUTCHours(), local.getUTCDate(), local.getUTCMonth()]
    // These formulas vary the volume without random numbers, so that the history is always the same.
    const isNight = hour < 6 || hour > 21
    // Most months are busier than in the year before, and some are not.
    const growth = local.getUTCFullYear() === year ? 9 - ((month * 7) % 12) : 0
    const activity = (isNight ? 36 : 108) + ((day * 7 + hour * 5) % 24) + month * 2 - (month === 1 ? 30 : 0) + growth
    const volume = Math.max(0, Math.round(scale * (activity - ((day * 5) % 11))))
    const trucks = Math.ceil(volume / 12)
    hours.push({
      time,
      contractID: sites[(hour + day) % sites.length]?.contractID ?? '',
      values: {
        'delivery-count': trucks,
        'cubic-amount': volume,
        'valid-cubic-amount': volume - (hour === 9 ? 1 : 0),
        'manufactured-cubic-amount': volume,
        'manufactured-pump-cubic-amount': Math.round(volume * 0.65),
        'estimated-cubic-amount': volume,
        'return-amount': hour === 9 ? 1 : 0,
        // As a share of the day. Each load occupies the plant for about five minutes.
        'plant-utilization': trucks / 300,
      },
    })
  }
  return hours
}

/** Divides the loads of these hours among the trucks, which take turns. */
function createTrips(world: World, tid: string, hours: readonly Hour[]): EarlierTrips[] {
  const trucks = world.cars.rows.filter((car) => car.tid === tid && car.species === 'scsp_mixer')
  const days = new Map<string, EarlierTrips>()
  let turn = 0
  for (const { time, contractID, values } of hours) {
    const { 'delivery-count': count = 0, 'cubic-amount': volume = 0 } = values
    const { distance = 0 } = world.projects.find(contractID) ?? {}
    const date = new Date(time + UTC_OFFSET_MS).toISOString().slice(0, 10)
    for (let trip = 0; trip < count && trucks.length > 0; trip += 1, turn += 1) {
      const truck = trucks[turn % trucks.length] as Car
      const key = `${date} ${truck.code}`
      const day = days.get(key) ?? createDay(world, truck, `${date}T00:00:00+08:00`)
      day.trips += 1
      day.distance += distance
      day.totalVolume += volume / count
      days.set(key, day)
    }
  }
  return [...days.values()]
}

function createDay(world: World, { code: carNo, driverIDs = '' }: Car, createTime: string): EarlierTrips {
  // The first driver may be a demo user who took over the truck later: see `takeOver` in `seed/fleet.ts`.
  const driver = world.users.find(driverIDs.split(',').at(-1))
  const truckFields = { carNo, driverID: driver?.id ?? '', driverName: driver?.name ?? '' }
  return { createTime, ...truckFields, distance: 0, totalVolume: 0, trips: 0 }
}
