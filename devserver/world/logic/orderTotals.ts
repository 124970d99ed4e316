import type { Order } from '../plantTypes'
import type { World } from '../world'

const AT_PLANT = ['ptds_waiting', 'ptds_producing']

/** Updates an order's totals from its waybills. */
export function updateOrderTotals(world: World, order: Order | undefined): void {
  if (!order) return
  const sent = world.waybills.rows.filter(({ taskID, state }) => taskID === order.taskID && state !== 'ptds_cancelled')
  const sum = (volumes: number[]): number => volumes.reduce((total, volume) => total + volume, 0)
  order.mixerSent = sent.length
  order.statisticsCa = sum(sent.map(({ totalVolume }) => totalVolume))
  order.deliverCa = sum(sent.filter(({ state }) => !AT_PLANT.includes(state)).map(({ totalVolume }) => totalVolume))
  order.signVolume = sum(sent.map(({ signVolume }) => signVolume))
  order.updateTime = world.clock.text()
}
