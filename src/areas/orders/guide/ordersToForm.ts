import { toInteger } from '@/common/form/numbers'
import { getBookTimeFromDateBaseParam } from '@/common/orders/bookingPeriods'
import { distanceLabel } from '@/common/orders/orderFields'
import type { Order, OrderOption } from '@/store/records/order'
import type { TransportDistance } from '@/store/records/project'
import { IsoDateUtil } from '@/util/isoDateUtil'
import { isApproving } from './guideFields'
import { emptyGuideForm, isPumped, PUMPS, type GuideForm, type OrderStageForm } from './guideForm'

/** Converts an order to a stage. An approval starts with the salesman's values, if there are any. */
export function stageOfOrder(order: Order, option: OrderOption): OrderStageForm {
  const defaults = emptyGuideForm()
  const { estimatedVolume, targetVolume, ecaSalesman, ecphSalesman } = order
  const isApproval = isApproving(option)
  return {
    constructionSite: order.constructionSite,
    stageAmount: toInteger((isApproval && ecaSalesman) || estimatedVolume),
    strengthNo: order.strengthNo,
    prdTaskCharacteristic: order.prdTaskCharacteristic ?? [],
    stoneSpecification: order.stoneSpecification ?? '',
    age: String(order.age ?? ''),
    slump: order.slump ?? defaults.slump,
    slumpDeviation: order.slumpDeviation ?? defaults.slumpDeviation,
    targetVolume: (isApproval && ecphSalesman) || (targetVolume ?? defaults.targetVolume),
  }
}

/**
 * Returns the values that all orders of a pour share, from one of these orders. `distances` are the haul distances that
 * the user can choose from, if the form has this field.
 */
export function sharedFields(
  order: Order,
  option: OrderOption,
  distances?: readonly TransportDistance[],
): Partial<GuideForm> {
  const { address = '', prdTaskGeofence: fence } = order
  const { radius, type } = emptyGuideForm().prdTaskGeofence
  return {
    pourWay: order.pourWay,
    address,
    prdTaskGeofence: { center: fence?.center ?? [], radius: fence?.radius || radius, type: fence?.type || type },
    ...(distances && distancesOf(order, distances)),
    contactName: order.contactName ?? '',
    contactMobileNo: order.contactMobileNo ?? '',
    remark: order.remark ?? '',
    ...(isPumped(order) ? pumpsOf(order) : { points: order.points }),
    ...bookingOf(order, option),
  }
}

/** Uses the labels of the project's distances, because the project may have changed since the order was placed. */
function distancesOf(order: Order, distances: readonly TransportDistance[]): Partial<GuideForm> {
  const chosen = (order.prdTaskTotalDist ?? []).flatMap(({ contractTotalDistID, isDefault }) => {
    const distance = distances.find((one) => one.contractTotalDistID === contractTotalDistID)
    return distance ? [{ label: distanceLabel(distance), isDefault }] : []
  })
  return {
    totalDistances: chosen.map(({ label }) => label),
    defaultDistance: chosen.find(({ isDefault }) => isDefault)?.label ?? '',
  }
}

function pumpsOf(order: Order): Partial<GuideForm> {
  const pumps = order.prdTaskPump ?? []
  const counts = PUMPS.map(({ key, type }) => [key, pumps.find((pump) => pump.type === type)?.quantity ?? 0])
  const [pumpHeight, pumpLength, pumpArm] = [order.pumpHeight, order.pumpLength, order.pumpArm].map(toInteger)
  return { ...Object.fromEntries(counts), pumpHeight, pumpLength, pumpArm }
}

/** An approval starts with the salesman's time, if there is one. A copy keeps the booking period, but not the day. */
function bookingOf(order: Order, option: OrderOption): Partial<GuideForm> {
  const { estimatedTime, etCustomerEnd, etSalesmanBegin, etSalesmanEnd } = order
  const windows = [[estimatedTime, etCustomerEnd]]
  if (isApproving(option)) windows.unshift([etSalesmanBegin, etSalesmanEnd])
  const [begin = '', end = ''] = windows.find((times) => times.every(IsoDateUtil.judgeDateIsValid)) ?? []
  const booked = getBookTimeFromDateBaseParam(begin, end)
  if (!booked) return {}
  return option === 'copy' ? { bookTime: booked.bookTime } : booked
}
