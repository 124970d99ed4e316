import { OrderTables } from '@/config/vocabulary/orders'
import type { StepModel } from '@/config/vocabulary/tables'
import { funcGetPourTypeDispName } from './pourWays'
import type { Feature } from '@/store/records/concrete'
import type { Rmcplant } from '@/store/records/plant'
import type { Order, OrderPumpType, OrderState } from '@/store/records/order'
import type { TransportDistance } from '@/store/records/project'
import { IsoDateUtil } from '@/util/isoDateUtil'
import { withUnit, lastOf } from '@/util/values'
import { bookTime } from './bookingPeriods'
import { FeatureFormatter } from './featureFormatter'

export type OrderFieldKey = keyof typeof OrderTables.COMP_ORDER_INFO_TITLES_ALL

/** An order as display text for `KroCompOrderInfo`. Fields that are irrelevant in the order's state are undefined. */
interface OrderInfoRecord extends Partial<Record<OrderFieldKey, string | number>> {
  taskID: string
  projectName: string
  state?: StepModel
  stateCN: string
  suspendReason?: string
  slumpDeviation?: number
}

type Fields = Partial<Omit<OrderInfoRecord, 'taskID'>>

const { time2LocalTime } = IsoDateUtil

/** Returns an order as display text, for customers or for other users; undefined without an order. */
export function changeDataFormat(
  order: Partial<Order> | null | undefined,
  features: readonly Feature[],
  isCustomer: boolean,
): OrderInfoRecord | undefined {
  if (!order?.taskID) return undefined
  const { state } = order
  return {
    ...commonFields(order, features),
    ...(state && stateFields[state]?.(order, isCustomer)),
    ...(order.pourWay === 'ptpw_pumping' && pumpFields(order)),
    taskID: order.taskID,
    projectName: order.projectName ?? '',
    state: state && OrderTables.order_state[state],
    stateCN: (state && OrderTables.order_status[state]) ?? '',
  }
}

const stateFields: Readonly<Partial<Record<OrderState, (order: Partial<Order>, isCustomer: boolean) => Fields>>> = {
  pts_signing: (order) => ({ ...bookingFields(order), workDuration: bookedDuration(order) }),
  pts_arranging: (order, isCustomer) => ({
    ...bookingFields(order),
    ...(isCustomer
      ? { workDuration: bookedDuration(order) }
      : { ...planningFields(order), workDuration: workDuration(order.ecaSalesman, order.ecphSalesman) }),
  }),
  pts_proportioning: arrangedOrderFields,
  pts_progressing: arrangedOrderFields,
  pts_opening: (order, isCustomer) => ({
    ...(isCustomer && bookingFields(order)),
    ...supplyFields(order),
    predictedCloseTime: time2LocalTime(order.predictedCloseTime),
  }),
  pts_suspending: (order, isCustomer) => ({
    ...(isCustomer && bookingFields(order)),
    ...supplyFields(order),
    suspendReason: lastOf(order.prdTaskSuspend ?? [])?.suspendReason ?? '',
  }),
  pts_completed: (order) => ({ ...supplyFields(order), doneTime: time2LocalTime(order.closeTime) }),
  pts_cancelled: (order) => ({
    ...supplyFields(order),
    terminatedTime: time2LocalTime(order.updateTime),
  }),
}

function arrangedOrderFields(order: Partial<Order>, isCustomer: boolean): Fields {
  if (isCustomer) return { ...bookingFields(order), workDuration: bookedDuration(order) }
  return {
    ...bookingFields(order),
    ...planningFields(order),
    ...arrangementFields(order),
    arrangeTime: time2LocalTime(order.arrangeTime),
    workDuration: workDuration(order.scheduledCa, order.scheduledEcph),
  }
}

/** Returns the agreed terms of an order. Delivered volumes are left out, because they change with every truck. */
export function orderTerms(order: Order, features: readonly Feature[]): Fields {
  return {
    stateCN: OrderTables.order_status[order.state],
    ...commonFields(order, features),
    ...bookingFields(order),
    ...planningFields(order),
    ...arrangementFields(order),
    arrangeTime: time2LocalTime(order.arrangeTime),
    ...(order.pourWay === 'ptpw_pumping' && pumpFields(order)),
  }
}

/** Returns the haul distances and the location of the site as text. */
export function deliveryTerms({ prdTaskTotalDist: distances = [], prdTaskGeofence: fence }: Order) {
  const coordinates = (fence?.center ?? []).map((degrees) => degrees.toFixed(5))
  return {
    distances: distances.map(distanceLabel).join(),
    defaultDistance: distances
      .filter(({ isDefault }) => isDefault)
      .map(distanceLabel)
      .join(),
    place: coordinates.length ? `${coordinates.join()}，半径${fence?.radius ?? 0}米` : '',
  }
}

export function distanceLabel({ name = '', totalDist }: Pick<TransportDistance, 'name' | 'totalDist'>): string {
  return `${name}(${totalDist}公里)`
}

/** Values that the customer has booked. */
function bookingFields({ estimatedTime, etCustomerEnd, estimatedVolume, targetVolume }: Partial<Order>): Fields {
  return {
    etCustomer: bookTime(estimatedTime, etCustomerEnd),
    estimatedVolume: formatAmount(estimatedVolume, '方'),
    targetVolume: formatAmount(targetVolume, '方/小时'),
  }
}

/** Values that the salesman has approved and the dispatcher has planned. */
function planningFields(order: Partial<Order>): Fields {
  return {
    etSalesman: bookTime(order.etSalesmanBegin, order.etSalesmanEnd),
    ecaSalesman: formatAmount(order.ecaSalesman, '方'),
    ecphSalesman: formatAmount(order.ecphSalesman, '方/小时'),
    etScheduler: bookTime(order.etSchedulerBegin, order.etSchedulerEnd),
    ecaScheduler: formatAmount(order.ecaScheduler, '方'),
    ecphScheduler: formatAmount(order.ecphScheduler, '方/小时'),
  }
}

function arrangementFields({ scheduledCa, scheduledEcph }: Partial<Order>): Fields {
  return { scheduledCa: formatAmount(scheduledCa, '方'), scheduledEcph: formatAmount(scheduledEcph, '方/小时') }
}

function supplyFields(order: Partial<Order>): Fields {
  const { statisticsCa = 0, reportCa = 0, mixerSent = 0 } = order
  return {
    ...arrangementFields(order),
    openingTime: time2LocalTime(order.openingTime),
    amount: `${statisticsCa}方/${reportCa}方, 已发${mixerSent}车`,
  }
}

function commonFields(order: Partial<Order>, features: readonly Feature[]): Fields {
  const { slump, slumpDeviation } = order
  return {
    taskNo: order.taskNo,
    customerName: order.customerName ?? '',
    constructionSite: order.constructionSite ?? '',
    pourWay: order.pourWay && funcGetPourTypeDispName(order.pourWay),
    creatorName: order.creatorName ?? '',
    createTime: order.state && order.state in stateFields ? time2LocalTime(order.createTime) : '',
    strengthNo: order.strengthNo,
    technicalFeature: FeatureFormatter.getFeatureShowString(features, order.prdTaskCharacteristic),
    contactName: order.contactName,
    contactMobileNo: order.contactMobileNo,
    points: withUnit(order.points, '处'),
    stoneSpecification: order.stoneSpecification,
    age: order.age,
    slump: slump ? `${slump}${slumpDeviation ? ` ± ${slumpDeviation}` : ''}` : undefined,
    slumpDeviation,
    concreteTag: order.concreteTag,
    requirement: order.requirement,
    address: order.address,
    notes: order.remark,
  }
}

function pumpFields(order: Partial<Order>): Fields {
  const count = (type: OrderPumpType) => `${pumpCount(order, type)}台`
  return {
    fixedPumpCount: count('ptpt_fixed'),
    truckMountedPumpCount: count('ptpt_car'),
    selfContainedPumpCount: count('ptpt_selfprepare'),
    scTruckMountedPumpCount: count('ptpt_selfcar'),
    pumpHeight: withUnit(order.pumpHeight, '米'),
    pumpLength: withUnit(order.pumpLength, '米'),
    pumpArm: withUnit(order.pumpArm, '米'),
    pumpElbowCount: withUnit(order.pumpElbowCount, '个'),
  }
}

/** Returns how many pumps of a type the order requests. */
export function pumpCount({ prdTaskPump }: Pick<Order, 'prdTaskPump'>, type: OrderPumpType): number {
  return lastOf(prdTaskPump?.filter((pump) => pump.type === type) ?? [])?.quantity ?? 0
}

/** Returns the codes of the mixing lines that an order is assigned to. */
export function mixingLineCodes(
  { prdTaskMixer }: Pick<Order, 'prdTaskMixer'>,
  mixingLines: readonly Rmcplant[],
): string {
  const codes = (prdTaskMixer ?? []).map(({ mixerID }) => mixingLines.find((line) => line.mixerID === mixerID)?.code)
  return codes.filter((code) => code !== undefined).join(',')
}

function bookedDuration({ estimatedVolume, targetVolume }: Partial<Order>): string {
  return workDuration(estimatedVolume, targetVolume)
}

/** Rounds the minutes separately, so they can be 60. */
function workDuration(volume = 0, speed = 0): string {
  if (!(volume > 0 && speed > 0)) return ''
  return `${Math.trunc(volume / speed)}小时${Math.round(((volume % speed) / speed) * 60)}分钟`
}

/** Zero is returned as a number, without its unit. */
function formatAmount(value: number | undefined, unit: string): string | number | undefined {
  return value ? `${value}${unit}` : value
}
