import { DAY_MS } from '../clock'
import type { Car, Order, LonLat, Waybill } from '../plantTypes'
import { bookNextOrder } from '../seed/orders'
import { LEFT_OVER } from '../statistics'
import type { World } from '../world'
import { bookPlannedOrders } from './batchPlans'
import { advanceReceipts } from './materialReceipts'
import { approveRegistrations } from './registrations'
import { close, startSupply } from './orders'
import { isDesigned, releaseRecipes } from './recipes'
import { processReports } from './reports'
import { locateOnRoute, routeOf } from './drivingRoutes'
import { cancelWaybill, recordCheck, advanceWaybill, sendTruck, sign } from './waybills'

const MINUTE_MS = 60_000
/** Maximum time that is simulated at once, for example after the clock has been set far ahead. */
const MAX_CATCH_UP_MS = 2 * DAY_MS

/** Progress of the simulated plant. All times are in Unix milliseconds. */
export interface PlantSimulation {
  start: number
  now: number
  /** Start and end of the stage that each open waybill is in. */
  stages: Map<string, { start: number; end: number }>
}

/** Simulates the plant from the last call until now. Orders are supplied: trucks load, drive, unload and return. */
export function runPlant(world: World): void {
  const { plantSimulation, clock } = world
  const now = clock.now().getTime()
  plantSimulation.now = Math.min(now, Math.max(plantSimulation.now, now - MAX_CATCH_UP_MS))
  while (plantSimulation.now + MINUTE_MS <= now) {
    plantSimulation.now += MINUTE_MS
    clock.runAt(plantSimulation.now, () => simulateMinute(world))
  }
  updateTruckPositions(world)
  updateMixingLineStates(world)
}

function simulateMinute(world: World): void {
  const { stages, now, start } = world.plantSimulation
  for (const [id, { end }] of stages) {
    const waybill = world.waybills.find(id)
    if (!waybill) stages.delete(id)
    else if (end <= now) advanceWithIncidents(world, waybill)
  }
  advanceReceipts(world)
  bookPlannedOrders(world)
  processReports(world)
  approveRegistrations(world)
  bookNextOrder(world, Math.round((now - start) / MINUTE_MS))
  for (const order of world.orders.rows) {
    if (isDesigned(world, order)) releaseRecipes(world, order)
    const isDue = order.state === 'pts_progressing' && Date.parse(order.arrangeTime ?? '') <= now
    if (isDue) startSupply(world, order, {})
    if (order.state === 'pts_opening') supplyOrder(world, order)
  }
}

/**
 * Moves a waybill to its next stage. Some loads are partly returned, and a few are cancelled before they leave. The
 * customer checks some of the completed waybills. The last digits of the waybill's id decide which ones.
 */
function advanceWithIncidents(world: World, waybill: Waybill): void {
  const number = Number(waybill.taskDetailID.slice(-4))
  if (waybill.state === 'ptds_waiting' && number % 71 === 30) return cancelWaybill(world, waybill, '车辆故障', '供应方')
  if (waybill.state === 'ptds_unloading' && number % 23 === 7 && !waybill.signVolume) {
    const returnVolume = number % 2 ? 0.5 : 1
    sign(world, waybill, {
      signVolume: waybill.totalVolume - returnVolume,
      returnReason: number % 2 ? LEFT_OVER : '质量不合格',
      returnRemark: '',
      returnResponsibleParty: '施工方',
    })
  }
  advanceWaybill(world, waybill)
  if (waybill.state === 'ptds_completed' && number % 3 === 0) {
    const isAgreed = number % 15 !== 0
    recordCheck(waybill, 'ptdct_customer', {
      checkState: isAgreed ? 'ptdccs_normal' : 'ptdccs_abnormal',
      actualSignVolume: waybill.signVolume - (isAgreed ? 0 : 0.5),
      reason: isAgreed ? '' : '现场过磅方量不足',
    })
  }
}

/** Sends the next truck when the agreed speed requires it, and closes the order after the last one. */
function supplyOrder(world: World, order: Order): void {
  const { reportCa, statisticsCa, scheduledCa = 0, scheduledEcph } = order
  const { now, stages } = world.plantSimulation
  const lastWaybill = world.waybills.rows.filter(({ taskID }) => taskID === order.taskID).at(-1)
  if (statisticsCa >= reportCa) {
    const hasTruckOnTrip = [...stages.keys()].some((id) => world.waybills.find(id)?.taskID === order.taskID)
    const isDueToClose = reportCa >= scheduledCa || Date.parse(lastWaybill?.backTime ?? '') + CLOSE_DELAY_MS <= now
    if (isDueToClose && !hasTruckOnTrip) close(world, order)
    return
  }
  const interval =
    lastWaybill && lastWaybill.state !== 'ptds_cancelled'
      ? (lastWaybill.totalVolume / (scheduledEcph || 30)) * 60 * MINUTE_MS
      : 0
  if (lastWaybill && Date.parse(lastWaybill.createTime) + interval > now) return
  const car = readyTrucks(world, order.tid)[0]
  if (car) sendTruck(world, order, car, Math.min(car.capacityNominal ?? 10, reportCa - statisticsCa))
}

/** Time after the return of the last truck until an incomplete order is closed, unless the site requests more. */
const CLOSE_DELAY_MS = 6 * 60 * MINUTE_MS

/** Returns the trucks that can take a load, longest waiting first. */
export function readyTrucks(world: World, tid: string): Car[] {
  return world.cars.rows
    .filter((car) => car.tid === tid && car.species === 'scsp_mixer' && car.state === 'scst_in' && car.driverID)
    .sort((one, other) => (one.readyTime < other.readyTime ? -1 : 1))
}

/** Updates the progress of all trips, and the positions of all trucks with GPS. */
function updateTruckPositions(world: World): void {
  const dateTime = Math.floor(world.clock.now().getTime() / 1000)
  world.cars.rows.forEach((car, index) => {
    const waybill = world.waybills.find(car.lastTaskDetailID)
    const trip = waybill && tripOf(world, waybill)
    const [lon, lat] = trip?.location ?? getParkingPlace(world, car, index)
    const isDriving = car.state === 'scst_delivering' || car.state === 'scst_returning'
    const hasGPS = car.dateTime !== undefined
    if (hasGPS)
      Object.assign(car, {
        lon,
        lat,
        dateTime,
        direction: trip?.direction ?? 90,
        vec1: isDriving ? 30 + (index % 25) : 0,
      })
    if (!waybill || !trip) return
    waybill.taskDetailCompute = {
      ...(isDriving && { estimatedArrivalTime: trip.minutesLeft, distanceLeft: trip.distanceLeft }),
      carLocation: hasGPS ? JSON.stringify({ dateTime, position: trip.position, coordinates: [lon, lat] }) : '',
    }
  })
}

interface Trip {
  location: LonLat
  direction: number
  minutesLeft: number
  /** In kilometres. */
  distanceLeft: number
  /** 0 at the plant, 100 at the site, 200 back again. */
  position: number
}

/** Returns the progress of a waybill's trip, or undefined once the trip is over. */
function tripOf(world: World, waybill: Waybill): Trip | undefined {
  const stage = world.plantSimulation.stages.get(waybill.taskDetailID)
  const project = world.projects.find(waybill.contractID)
  if (!stage || !project) return
  const now = world.clock.now().getTime()
  const stageProgress = Math.min(1, Math.max(0, (now - stage.start) / (stage.end - stage.start)))
  const isReturning = waybill.state === 'ptds_returning'
  const isOnRoad = isReturning || waybill.state === 'ptds_delivering'
  const isAtSite = waybill.state === 'ptds_delaying' || waybill.state === 'ptds_unloading'
  const routeProgress = isOnRoad ? stageProgress : Number(isAtSite)
  return {
    ...locateOnRoute(routeOf(world, project, isReturning), routeProgress),
    minutesLeft: Math.max(0, Math.ceil((stage.end - now) / MINUTE_MS)),
    distanceLeft: Number((waybill.distance * (1 - routeProgress)).toFixed(1)),
    position: Math.round(100 * (Number(isReturning) + routeProgress)),
  }
}

/** Shows a mixing line as busy while it loads a truck. */
function updateMixingLineStates(world: World): void {
  const busy = world.waybills.rows.filter(({ state }) => state === 'ptds_producing').map(({ mixerID }) => mixerID)
  for (const line of world.mixingLines.rows) {
    if (line.state === 'sms_standby' || line.state === 'sms_mixing') {
      line.state = busy.includes(line.mixerID) ? 'sms_mixing' : 'sms_standby'
    }
  }
}

/** Returns the location of a parked truck. Each truck has its own place in the yard. */
function getParkingPlace(world: World, car: Car, index: number): LonLat {
  const [lon, lat] = world.tenants.find(car.tid)?.geoFence.center ?? [0, 0]
  const [row, column] = [Math.floor(index / 8) - 3, (index % 8) - 4]
  return [Number((lon + column * 0.0002).toFixed(6)), Number((lat + row * 0.0002).toFixed(6))]
}
