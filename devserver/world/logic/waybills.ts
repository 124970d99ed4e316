import type { CarState } from '@/config/vocabulary/cars'
import type { WaybillState } from '@/config/vocabulary/waybills'
import type { WaybillCheck } from '@/store/records/waybill'
import { GatewayError } from '../../route'
import type { Car, Order, Waybill } from '../plantTypes'
import type { World } from '../world'
import { startPause } from './cars'
import { subjectOf, sendMessage } from './notices'
import { updateOrderTotals } from './orderTotals'
import { takeMaterials } from './stock'

interface Stage {
  /** Field of the waybill that stores the start of this stage. */
  timeField: keyof Waybill
  carState: CarState
  /** Minutes until the next stage begins automatically. If absent, the waybill stays in this stage. */
  minutes?: (waybill: Waybill) => number
  next?: WaybillState
}

/** Stages of a trip, from the queue at the plant until the truck is back. */
const STAGES: Readonly<Record<WaybillState, Stage>> = {
  ptds_waiting: { timeField: 'createTime', carState: 'scst_queuing', minutes: () => 6, next: 'ptds_producing' },
  ptds_producing: {
    timeField: 'startProductionTime',
    carState: 'scst_loading',
    minutes: ({ totalVolume }) => totalVolume,
    next: 'ptds_delivering',
  },
  ptds_delivering: {
    timeField: 'endProductionTime',
    carState: 'scst_delivering',
    minutes: ({ distance }) => 10 + distance * 3,
    next: 'ptds_delaying',
  },
  ptds_delaying: {
    timeField: 'arriveTime',
    carState: 'scst_waiting',
    minutes: getWaitingMinutes,
    next: 'ptds_unloading',
  },
  ptds_unloading: {
    timeField: 'startUnloadTime',
    carState: 'scst_unloading',
    minutes: ({ totalVolume }) => totalVolume * 3.5,
    next: 'ptds_returning',
  },
  ptds_returning: {
    timeField: 'endUnloadTime',
    carState: 'scst_returning',
    minutes: ({ distance }) => 10 + distance * 2.5,
    next: 'ptds_completed',
  },
  ptds_completed: { timeField: 'backTime', carState: 'scst_in' },
  ptds_cancelled: { timeField: 'updateTime', carState: 'scst_in' },
}

/** Returns the minutes that a truck waits at the site: 8 to 23, as if other trucks were unloading. */
function getWaitingMinutes({ systemVehicleNumber }: Waybill): number {
  return 8 + (Number(systemVehicleNumber) % 4) * 5
}

/** Assigns the next load of an order to a truck that is ready. */
export function sendTruck(world: World, order: Order, car: Car, volume: number): Waybill {
  const id = world.waybills.newID()
  const mixingLines = order.prdTaskMixer ?? []
  const mixerID = mixingLines[order.mixerSent % (mixingLines.length || 1)]?.mixerID
  // The first load of a pumped order contains a cubic metre of mortar, which lubricates the pipes.
  const mortar = order.pourWay === 'ptpw_pumping' && order.mixerSent === 0 ? 1 : 0
  const time = world.clock.text()
  const waybill = world.waybills.add({
    taskDetailID: id,
    taskDetailNo: `${time.slice(2, 10).replaceAll('-', '')}${id.slice(-4)}`,
    tid: order.tid,
    state: 'ptds_waiting',
    taskID: order.taskID,
    contractID: order.contractID,
    projectName: order.projectName,
    projectShortName: order.projectShortName,
    constructionSite: order.constructionSite,
    strengthNo: order.strengthNo,
    pourWay: order.pourWay,
    creator: world.dispatcherID,
    remark: '',
    totalVolume: volume,
    cubicAmount: volume,
    concreteTotalVolume: volume - mortar,
    mortarTotalVolume: mortar,
    dryMortarVolume: 0,
    waterVolume: 0,
    concreteProductedVolume: 0,
    mortarProductedVolume: 0,
    statisticsVolume: volume,
    signVolume: 0,
    surplusVolume: 0,
    returnOp: '',
    checking: {},
    createTime: time,
    distance: order.distance,
    taskDetailCompute: {},
    carID: car.carID,
    carNo: car.code,
    carPlateNumber: car.plateNumber,
    systemVehicleNumber: order.mixerSent + 1,
    driverID: car.driverID,
    driverName: car.onDutyDriverName,
    driverMobileNo: car.onDutyDriverMobileNo,
    mixerID,
    mixerName: world.mixingLines.find(mixerID)?.name,
    pumpID: '',
    pumpCarNo: '',
    pumpmanName: '',
    pumpInfo: (order.prdTaskPumpDetail ?? []).flatMap(({ pumpCar }) => pumpCar?.code ?? []).join(';'),
  })
  car.lastTaskDetailID = id
  setWaybillState(world, waybill, 'ptds_waiting')
  updateOrderTotals(world, order)
  return waybill
}

/** Sets the state of a waybill and of its truck. */
export function setWaybillState(world: World, waybill: Waybill, state: WaybillState): void {
  const { timeField, carState, minutes } = STAGES[state]
  const now = world.clock.text()
  Object.assign(waybill, { state, updateTime: now, [timeField]: now } satisfies Partial<Waybill>)
  const duration = minutes?.(waybill)
  if (duration === undefined) world.plantSimulation.stages.delete(waybill.taskDetailID)
  else {
    const start = world.clock.now().getTime()
    world.plantSimulation.stages.set(waybill.taskDetailID, { start, end: start + duration * 60_000 })
  }
  const car = world.cars.find(waybill.carID)
  if (car?.lastTaskDetailID === waybill.taskDetailID) {
    car.state = carState
    if (carState === 'scst_in') Object.assign(car, { readyTime: now, surplusAmount: 0 })
  }
  if (!minutes) waybill.taskDetailCompute = {}
}

/** Moves a waybill to its next stage. */
export function advanceWaybill(world: World, waybill: Waybill): void {
  const { next } = STAGES[waybill.state]
  if (!next) return
  if (next === 'ptds_unloading') return startUnloading(world, waybill, getFirstPump(world, waybill))
  if (next === 'ptds_returning') acceptUnsigned(world, waybill)
  if (next === 'ptds_delivering') {
    waybill.concreteProductedVolume = waybill.concreteTotalVolume
    waybill.mortarProductedVolume = waybill.mortarTotalVolume
    takeMaterials(world, waybill)
  }
  setWaybillState(world, waybill, next)
  updateOrderTotals(world, world.orders.find(waybill.taskID))
}

interface ServingPump {
  pumpCarID?: string
  pumpmanID?: string
}

/** Starts unloading. Drivers can do so on arrival, even if GPS has not detected it. */
export function startUnloading(world: World, waybill: Waybill, { pumpCarID, pumpmanID }: ServingPump): void {
  requireState(waybill, ['ptds_delivering', 'ptds_delaying'])
  const pump = world.cars.find(pumpCarID)
  if (pumpCarID && !pump) throw new GatewayError('vehicle not found')
  if (pump) {
    const pumpman = world.users.find(pumpmanID)
    Object.assign(waybill, {
      pumpID: pump.carID,
      pumpCarNo: pump.code,
      pumpmanID: pumpman?.id ?? '',
      pumpmanName: pumpman?.name ?? '',
    } satisfies Partial<Waybill>)
  }
  waybill.arriveTime ??= world.clock.text()
  setWaybillState(world, waybill, 'ptds_unloading')
}

export type SignRecord = Partial<
  Pick<Waybill, 'signVolume' | 'returnReason' | 'returnRemark' | 'returnResponsibleParty'>
>

/** Records how much of the load the site accepts. */
export function sign(world: World, waybill: Waybill, record: SignRecord): void {
  requireState(waybill, ['ptds_delivering', 'ptds_delaying', 'ptds_unloading', 'ptds_returning'])
  const { signVolume = 0 } = record
  if (!(signVolume >= 0 && signVolume <= waybill.totalVolume)) throw new GatewayError('sign volume error')
  recordSign(world, waybill, record)
}

/** Records that the site has accepted the whole load, unless somebody has signed for it. */
function acceptUnsigned(world: World, waybill: Waybill): void {
  const isSigned = waybill.signVolume > 0 || waybill.returnOp
  if (!isSigned) sign(world, waybill, { signVolume: waybill.totalVolume })
}

function recordSign(world: World, waybill: Waybill, record: SignRecord): void {
  const surplusVolume = waybill.totalVolume - (record.signVolume ?? 0)
  const returnOp = surplusVolume > 0 ? 'partial' : ''
  Object.assign(waybill, { ...record, surplusVolume, returnOp } satisfies Partial<Waybill>)
  waybill.updateTime = world.clock.text()
  const car = world.cars.find(waybill.carID)
  // After the trip, the truck is empty or carries another load.
  if (car && waybill.state !== 'ptds_completed') car.surplusAmount = surplusVolume
  updateOrderTotals(world, world.orders.find(waybill.taskID))
}

/**
 * Completes a trip manually if GPS has missed the truck's return. The truck then pauses until its driver reports it as
 * ready, unless the plant's settings say otherwise.
 */
export function complete(world: World, waybill: Waybill, notes: string): void {
  requireState(waybill, ['ptds_delivering', 'ptds_delaying', 'ptds_unloading', 'ptds_returning'])
  waybill.notes = notes
  acceptUnsigned(world, waybill)
  setWaybillState(world, waybill, 'ptds_completed')
  const car = world.cars.find(waybill.carID)
  const mustPause = world.configs.find('mixer-back-auto-state')?.value !== 'scst_in'
  if (mustPause && car?.lastTaskDetailID === waybill.taskDetailID) startPause(world, car)
  updateOrderTotals(world, world.orders.find(waybill.taskID))
}

/** Records the accepted volume from a report, if it is only a part of the load. The trip may already be over. */
export function acceptPartially(world: World, waybill: Waybill, record: SignRecord): void {
  const { signVolume = -1 } = record
  const isPartial = signVolume >= 0 && signVolume < waybill.totalVolume
  if (isPartial && !['ptds_waiting', 'ptds_producing', 'ptds_cancelled'].includes(waybill.state)) {
    recordSign(world, waybill, record)
  }
}

/**
 * Sends the loaded trucks of a cancelled order back to the plant, and cancels the waybills of trucks that have not left
 * it. Trucks that are already unloading finish their trip.
 */
export function recallTrucks(world: World, order: Order): void {
  const isOfOrder = ({ taskID }: Waybill): boolean => taskID === order.taskID
  for (const waybill of world.waybills.rows.filter(
    (one) => isOfOrder(one) && world.plantSimulation.stages.has(one.taskDetailID),
  )) {
    if (waybill.state === 'ptds_unloading' || waybill.state === 'ptds_returning') continue
    const isLoaded = waybill.state === 'ptds_delivering' || waybill.state === 'ptds_delaying'
    if (isLoaded) {
      recordSign(world, waybill, { signVolume: 0, returnReason: '订单取消', returnResponsibleParty: '施工方' })
      setWaybillState(world, waybill, 'ptds_returning')
    } else cancelWaybill(world, waybill, '订单取消', '施工方')
    const { taskDetailID: subtaskID, taskDetailNo: subtaskNo } = waybill
    sendMessage(world, order.tid, 'driver', [waybill.driverID], {
      ...subjectOf(order),
      subtaskType: 'ptmst_detail',
      subtaskID,
      subtaskNo,
      title: '订单取消',
      body: isLoaded ? '订单已取消，请立即返回搅拌站。' : '订单已取消，货单作废。',
    })
  }
}

export function cancelWaybill(world: World, waybill: Waybill, cancelReason: string, party: string): void {
  const reason: Partial<Waybill> = { cancelReason, cancelRemark: '', cancelResponsibleParty: party }
  Object.assign(waybill, reason)
  setWaybillState(world, waybill, 'ptds_cancelled')
  updateOrderTotals(world, world.orders.find(waybill.taskID))
}

/** Records the result of checking the volume on a signed waybill, separately for each party. */
export function recordCheck(
  waybill: Waybill,
  party: keyof NonNullable<Waybill['checks']>,
  { checkState, actualSignVolume, reason }: Pick<WaybillCheck, 'checkState' | 'actualSignVolume' | 'reason'>,
): void {
  waybill.checking = { ...waybill.checking, [party]: checkState }
  waybill.checks = { ...waybill.checks, [party]: { actualSignVolume, reason } }
}

function requireState(waybill: Waybill, states: WaybillState[]): void {
  if (!states.includes(waybill.state)) throw new GatewayError('waybill state error')
}

function getFirstPump(world: World, { taskID }: Waybill): ServingPump {
  const pump = world.orders.find(taskID)?.prdTaskPumpDetail?.[0]
  return { pumpCarID: pump?.pumpCar?.sid, pumpmanID: pump?.prdPumpTask?.prdPumpTaskPumpman?.[0]?.pumpmanUser?.sid }
}
