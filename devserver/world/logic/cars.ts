import { distanceBetween } from '@/util/coordinates'
import { GatewayError } from '../../route'
import type { Car } from '../plantTypes'
import type { User } from '../types'
import type { World } from '../world'
import { toPoint } from './drivingRoutes'

const PAUSE_SECONDS = 3600

/** Puts a driver on duty on one of the trucks assigned to them. */
export function goOnDuty(world: World, car: Car, user: User): void {
  if (!user.rights.includes('driver-login')) throw new GatewayError('access denied')
  if (car.state === 'scst_disabled') throw new GatewayError('vehicle disabled')
  if (car.driverID && car.driverID !== user.id) {
    const colleague = world.users.find(car.driverID)
    throw new GatewayError(`an other driver is on duty, please contact ${colleague?.name ?? ''}`.trim())
  }
  if (!car.driverIDs.split(',').includes(user.id)) {
    throw new GatewayError("you are not in mixer's binded driver list")
  }
  Object.assign(car, getDriverFields(user))
  if (car.state === 'scst_offduty') Object.assign(car, { state: 'scst_in', readyTime: world.clock.text() })
}

export function goOffDuty(_: World, car: Car, user: User): void {
  requireDriver(car, user)
  requireState(car, ['scst_in', 'scst_suspended', 'scst_maintenance'])
  // A broken truck stays broken when its driver leaves it.
  const state = car.state === 'scst_maintenance' ? car.state : 'scst_offduty'
  Object.assign(car, getDriverFields(), { state, pause: undefined })
}

export function pause(world: World, car: Car, user: User): void {
  requireDriver(car, user)
  requireState(car, ['scst_in'])
  startPause(world, car)
}

/** Gives the truck an hour's pause. Even after this hour, it gets no load until its driver reports it as ready. */
export function startPause(world: World, car: Car): void {
  const now = Math.floor(world.clock.now().getTime() / 1000)
  Object.assign(car, { state: 'scst_suspended', pause: [now, now + PAUSE_SECONDS] })
}

/** Ends a truck's pause and puts it at the end of the queue. */
export function standBy(world: World, car: Car, user: User): void {
  requireDriver(car, user)
  requireState(car, ['scst_suspended'])
  Object.assign(car, { state: 'scst_in', pause: undefined, readyTime: world.clock.text() })
}

/** Returns the fields that name the driver of a truck, or empty ones without a driver. */
export function getDriverFields(
  driver?: User,
): Pick<Car, 'driverID' | 'onDutyDriverOID' | 'onDutyDriverName' | 'onDutyDriverMobileNo'> {
  return {
    driverID: driver?.id ?? '',
    onDutyDriverOID: driver?.id ?? '',
    onDutyDriverName: driver?.name ?? '',
    onDutyDriverMobileNo: driver?.mobileNo ?? '',
  }
}

/** Returns whether a truck is on the premises of its plant. */
export function isInsidePlant(world: World, { tid, lon = 0, lat = 0 }: Car): boolean {
  const fence = world.tenants.find(tid)?.geoFence
  return fence !== undefined && distanceBetween(toPoint(fence.center), toPoint([lon, lat])) <= fence.radius
}

function requireDriver(car: Car, user: User): void {
  if (car.driverID !== user.id) throw new GatewayError('access denied')
}

function requireState(car: Car, states: Car['state'][]): void {
  if (!states.includes(car.state)) throw new GatewayError('vehicle state error')
}
