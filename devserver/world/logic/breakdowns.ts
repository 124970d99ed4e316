import type { Car } from '../plantTypes'
import type { World } from '../world'
import { cancelWaybill, advanceWaybill } from './waybills'

/**
 * Takes a truck out of service and ends its trip. If unloading has begun, the load counts as delivered. Otherwise the
 * waybill is cancelled, and another truck delivers the concrete.
 */
export function takeOutOfService(world: World, car: Car | undefined): void {
  if (!car) return
  const waybill = world.waybills.find(car.lastTaskDetailID)
  const isOnTrip = (): boolean => world.plantSimulation.stages.has(car.lastTaskDetailID)
  const isDelivered = waybill?.state === 'ptds_unloading' || waybill?.state === 'ptds_returning'
  while (isDelivered && isOnTrip()) advanceWaybill(world, waybill)
  if (waybill && isOnTrip()) cancelWaybill(world, waybill, '车辆故障', '供应方')
  Object.assign(car, { state: 'scst_maintenance', pause: undefined })
}

export function returnToService(world: World, car: Car | undefined): void {
  if (car?.state === 'scst_maintenance') Object.assign(car, { state: 'scst_in', readyTime: world.clock.text() })
}
