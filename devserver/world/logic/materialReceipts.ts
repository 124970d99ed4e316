import { MATERIAL_RECEIPT_STATE_NAMES, type MaterialReceiptState } from '@/config/vocabulary/materialReceipts'
import type { Fields } from '../../query'
import { GatewayError, text } from '../../route'
import type { MaterialReceipt } from '../plantTypes'
import { materials, materialTrucks, SUPPLIERS_POSITION } from '../seed/materials'
import type { User } from '../types'
import type { World } from '../world'
import { locateOnRoute } from './drivingRoutes'

const MINUTE = 60_000
export const OPEN_RECEIPT_STATES: readonly MaterialReceiptState[] = [
  'mrs_signing',
  'mrs_transportation',
  'mrs_waiting',
  'mrs_unloading',
  'mrs_back',
]

/** Creates a delivery that a driver has reported with a photographed ticket. It waits for the plant's approval. */
export function createReceipt(world: World, tid: string, user: User, body: Fields): MaterialReceipt {
  const truck = materialTrucks.find(({ sid }) => sid === body.carSid)
  const material = materials.find(({ sid }) => sid === body.materialSid)
  const now = world.clock.now().getTime()
  const getWeight = (name: string): number => Number(body[name]) || 0
  return world.receipts.add({
    sid: world.receipts.newID(),
    tid,
    receipt: text(body.receipt),
    batchNumber: text(body.batchNumber),
    deliveryNo: text(body.deliveryNo),
    customer: world.tenants.find(tid)?.name,
    supplierName: material?.supplier ?? text(body.supplierVendorSid),
    materialName: material?.name ?? text(body.materialSid),
    materialSpeciesContent: material?.species,
    inventoryName: material?.store,
    driverName: user.name,
    driverMobile: user.mobileNo,
    plateNumber: truck?.plateNumber ?? text(body.carSid),
    grossWeight: getWeight('grossWeight'),
    tareWeight: getWeight('tareWeight'),
    netWeight: getWeight('netWeight'),
    mixerGrossWeight: 0,
    mixerTareWeight: 0,
    mixerNetWeight: 0,
    state: 'mrs_signing',
    stateContent: MATERIAL_RECEIPT_STATE_NAMES.mrs_signing,
    remark: text(body.remark),
    isWarehousing: false,
    createTime: now,
    deliveryTime: Number(body.deliveryTime) || now,
    estimatedArrivalTime: Number(body.estimatedArrivalTime) || now,
    updateTime: now,
    distance: Number(body.distance) || 0,
  })
}

/** Sets the state that a driver reports: they are waiting at the weighbridge, or have completed the delivery. */
export function setReceiptState(world: World, receipt: MaterialReceipt, state: unknown): void {
  if (state === 'mrs_waiting') requireState(receipt, ['mrs_signing', 'mrs_transportation'])
  else if (state === 'mrs_completed') requireState(receipt, ['mrs_back'])
  else throw new GatewayError('货单状态错误')
  setState(world, receipt, state)
}

export function cancelReceipt(world: World, receipt: MaterialReceipt): void {
  requireState(receipt, ['mrs_signing'])
  world.receipts.remove(receipt)
}

/** Next states that the plant sets automatically, and after how many minutes. */
const PLANT_STEPS: Partial<Record<MaterialReceiptState, [minutes: number, next: MaterialReceiptState]>> = {
  mrs_signing: [15, 'mrs_transportation'],
  mrs_waiting: [10, 'mrs_unloading'],
  mrs_unloading: [20, 'mrs_back'],
}

/** Moves each delivery to the next state when its time has come. */
export function advanceReceipts(world: World): void {
  const now = world.clock.now().getTime()
  for (const receipt of world.receipts.rows) {
    const [minutes, next] = PLANT_STEPS[receipt.state] ?? []
    if (minutes === undefined || !next || receipt.updateTime + minutes * MINUTE > now) continue
    // The plant's weighbridge measures slightly different weights than the supplier's.
    if (next === 'mrs_unloading') receipt.mixerGrossWeight = receipt.grossWeight - 40
    if (next === 'mrs_back') {
      receipt.mixerTareWeight = receipt.tareWeight + 20
      receipt.mixerNetWeight = (receipt.mixerGrossWeight ?? 0) - receipt.mixerTareWeight
    }
    setState(world, receipt, next)
  }
}

/**
 * Returns the position of a material truck: on the route from the supplier, or at the plant after its arrival. Returns
 * undefined for a truck without deliveries.
 */
export function getMaterialTruckPosition(
  world: World,
  tid: string,
  plate: string,
): { lon: number; lat: number; vec1: number } | undefined {
  const receipt = world.receipts.rows.filter((one) => one.tid === tid && one.plateNumber === plate).at(-1)
  const plant = world.tenants.find(tid)?.geoFence.center
  if (!receipt || !plant) return
  const { deliveryTime = 0, estimatedArrivalTime = 0 } = receipt
  const isOnTheWay = receipt.state === 'mrs_transportation' || receipt.state === 'mrs_signing'
  const progress = (world.clock.now().getTime() - deliveryTime) / (estimatedArrivalTime - deliveryTime || 1)
  const { location } = locateOnRoute([SUPPLIERS_POSITION, plant], isOnTheWay ? Math.min(1, Math.max(0, progress)) : 1)
  return { lon: location[0], lat: location[1], vec1: isOnTheWay && progress < 1 ? 48 : 0 }
}

function setState(world: World, receipt: MaterialReceipt, state: MaterialReceiptState): void {
  Object.assign(receipt, {
    state,
    stateContent: MATERIAL_RECEIPT_STATE_NAMES[state],
    updateTime: world.clock.now().getTime(),
  })
}

function requireState({ state }: MaterialReceipt, states: MaterialReceiptState[]): void {
  if (!states.includes(state)) throw new GatewayError('货单当前状态不允许该操作')
}
