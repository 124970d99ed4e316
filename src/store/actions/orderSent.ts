import { PUMP_COUNT_TYPES } from '@/config/vocabulary/pumpTasks'
import type { OrderArrangeBody, OrderBody, OrderRearrangeBody, OrderReserveBody, PumpCounts } from '../records/order'

/*
 * What an order's record says once a change has arrived, in the record's own words. `settleMove` finds out by it what has
 * become of a change whose answer was lost.
 */

export interface OrderSent {
  sent?: object
  /** The service keeps lists in ways of its own, so each is compared by itself. */
  lists?: object[]
}

export const LISTS = ['prdTaskPump', 'prdTaskCharacteristic', 'prdTaskTotalDist', 'prdTaskGeofence'] as const

/** What goes out with an order though its record need not repeat it. */
const UNREPEATED = ['strengthID', 'distance', 'isHazy', 'sid']

/** As a customer has booked it, or a salesman approved it. */
export function decided(body: OrderBody = {}): OrderSent {
  const others: string[] = [...LISTS, ...PUMP_COUNT_TYPES.map(([count]) => count), ...UNREPEATED]
  const lists = { prdTaskPump: pumpsOf(body), ...body }
  return {
    sent: Object.fromEntries(Object.entries(body).filter(([key]) => !others.includes(key))),
    lists: LISTS.map((key) => ({ [key]: lists[key] })),
  }
}

/** As a dispatcher has planned it. */
export function planned(body: Partial<OrderReserveBody> = {}): OrderSent {
  const { ecaScheduler, ecphScheduler, etSchedulerBegin, etSchedulerEnd, priority, remark } = body
  const { mixers, pumpScheduledTimeNotes: pumpTimeRequest } = body
  const figures = { ecaScheduler, ecphScheduler, etSchedulerBegin, etSchedulerEnd, priority, remark, pumpTimeRequest }
  return { sent: { ...figures, ...onLines(mixers) }, lists: [{ prdTaskPump: pumpsOf(body) }] }
}

/** As a dispatcher has arranged it. */
export function arranged(body: Partial<OrderArrangeBody & OrderRearrangeBody> = {}): OrderSent {
  const { arrangeTime, arrangeCA: scheduledCa, arrangeCPH: scheduledEcph, mixers, Mixers, remark } = body
  return { sent: { arrangeTime, scheduledCa, scheduledEcph, remark, ...onLines(mixers ?? Mixers) } }
}

/** Undefined for an order without pumps. */
function pumpsOf(counts: Partial<PumpCounts>): OrderBody['prdTaskPump'] {
  if (counts.fixedPumpCount === undefined) return undefined
  return PUMP_COUNT_TYPES.map(([count, type]) => ({ type, quantity: counts[count] ?? 0 }))
}

function onLines(mixers?: readonly string[]) {
  return { prdTaskMixer: mixers?.map((mixerID) => ({ mixerID })) }
}
