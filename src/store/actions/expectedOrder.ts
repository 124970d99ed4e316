import { PUMP_COUNT_TYPES } from '@/config/vocabulary/pumpTasks'
import type { OrderArrangeBody, OrderBody, OrderRearrangeBody, OrderReserveBody, PumpCounts } from '../records/order'

/*
 * Converts the body of an update to the fields that the order has after the update. `findTransitionOutcome` compares
 * them with the order to find out whether an update without a response was applied.
 */

export interface ExpectedOrder {
  sent?: object
  /** Compared separately, because the service may store lists differently. */
  lists?: object[]
}

export const ORDER_LISTS = ['prdTaskPump', 'prdTaskCharacteristic', 'prdTaskTotalDist', 'prdTaskGeofence'] as const

/** Fields that are sent with an order, but may be missing in the order that the service returns. */
const FIELDS_NOT_IN_RECORD = ['strengthID', 'distance', 'isHazy', 'sid']

/** For an order that a customer books, or that a salesman approves. */
export function expectBooked(body: OrderBody = {}): ExpectedOrder {
  const others: string[] = [...ORDER_LISTS, ...PUMP_COUNT_TYPES.map(([count]) => count), ...FIELDS_NOT_IN_RECORD]
  const lists = { prdTaskPump: pumpsOf(body), ...body }
  return {
    sent: Object.fromEntries(Object.entries(body).filter(([key]) => !others.includes(key))),
    lists: ORDER_LISTS.map((key) => ({ [key]: lists[key] })),
  }
}

/** For an order that a dispatcher plans. */
export function expectPlanned(body: Partial<OrderReserveBody> = {}): ExpectedOrder {
  const { ecaScheduler, ecphScheduler, etSchedulerBegin, etSchedulerEnd, priority, remark } = body
  const { mixers, pumpScheduledTimeNotes: pumpTimeRequest } = body
  const figures = { ecaScheduler, ecphScheduler, etSchedulerBegin, etSchedulerEnd, priority, remark, pumpTimeRequest }
  return { sent: { ...figures, ...toMixerFields(mixers) }, lists: [{ prdTaskPump: pumpsOf(body) }] }
}

/** For an order that a dispatcher arranges. */
export function expectArranged(body: Partial<OrderArrangeBody & OrderRearrangeBody> = {}): ExpectedOrder {
  const { arrangeTime, arrangeCA: scheduledCa, arrangeCPH: scheduledEcph, mixers, Mixers, remark } = body
  return { sent: { arrangeTime, scheduledCa, scheduledEcph, remark, ...toMixerFields(mixers ?? Mixers) } }
}

/** Returns undefined for an order without pumps. */
function pumpsOf(counts: Partial<PumpCounts>): OrderBody['prdTaskPump'] {
  if (counts.fixedPumpCount === undefined) return undefined
  return PUMP_COUNT_TYPES.map(([count, type]) => ({ type, quantity: counts[count] ?? 0 }))
}

function toMixerFields(mixers?: readonly string[]) {
  return { prdTaskMixer: mixers?.map((mixerID) => ({ mixerID })) }
}
