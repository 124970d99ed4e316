import { PUMP_COUNT_TYPES } from '@/config/vocabulary/pumpTasks'
import type { OrderArrangeBody, OrderBody, OrderRearrangeBody, OrderReserveBody, PumpCounts } from '../records/order'

/*
 * What an order's record says once a change has arrived, in the record's own words. `findTransitionOutcome` finds out by it what has
 * become of a change whose answer was lost.
 */

export interface ExpectedOrder {
  sent?: object
  /** The service keeps lists in ways of its own, so each is compared by itself. */
  lists?: object[]
}

export const ORDER_LISTS = ['prdTaskPump', 'prdTaskCharacteristic', 'prdTaskTotalDist', 'prdTaskGeofence'] as const

/** What goes out with an order though its record need not repeat it. */
const FIELDS_NOT_IN_RECORD = ['strengthID', 'distance', 'isHazy', 'sid']

/** As a customer has booked it, or a salesman approved it. */
export function expectBooked(body: OrderBody = {}): ExpectedOrder {
  const others: string[] = [...ORDER_LISTS, ...PUMP_COUNT_TYPES.map(([count]) => count), ...FIELDS_NOT_IN_RECORD]
  const lists = { prdTaskPump: pumpsOf(body), ...body }
  return {
    sent: Object.fromEntries(Object.entries(body).filter(([key]) => !others.includes(key))),
    lists: ORDER_LISTS.map((key) => ({ [key]: lists[key] })),
  }
}

/** As a dispatcher has planned it. */
export function expectPlanned(body: Partial<OrderReserveBody> = {}): ExpectedOrder {
  const { ecaScheduler, ecphScheduler, etSchedulerBegin, etSchedulerEnd, priority, remark } = body
  const { mixers, pumpScheduledTimeNotes: pumpTimeRequest } = body
  const figures = { ecaScheduler, ecphScheduler, etSchedulerBegin, etSchedulerEnd, priority, remark, pumpTimeRequest }
  return { sent: { ...figures, ...toMixerFields(mixers) }, lists: [{ prdTaskPump: pumpsOf(body) }] }
}

/** As a dispatcher has arranged it. */
export function expectArranged(body: Partial<OrderArrangeBody & OrderRearrangeBody> = {}): ExpectedOrder {
  const { arrangeTime, arrangeCA: scheduledCa, arrangeCPH: scheduledEcph, mixers, Mixers, remark } = body
  return { sent: { arrangeTime, scheduledCa, scheduledEcph, remark, ...toMixerFields(mixers ?? Mixers) } }
}

/** Undefined for an order without pumps. */
function pumpsOf(counts: Partial<PumpCounts>): OrderBody['prdTaskPump'] {
  if (counts.fixedPumpCount === undefined) return undefined
  return PUMP_COUNT_TYPES.map(([count, type]) => ({ type, quantity: counts[count] ?? 0 }))
}

function toMixerFields(mixers?: readonly string[]) {
  return { prdTaskMixer: mixers?.map((mixerID) => ({ mixerID })) }
}
