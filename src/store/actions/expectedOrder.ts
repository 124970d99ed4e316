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

/** Returns the expected fields after the order's booking has been changed or approved. */
export function getExpectedBooking(body: OrderBody = {}): ExpectedOrder {
  const excluded: string[] = [...ORDER_LISTS, ...PUMP_COUNT_TYPES.map(([count]) => count), ...FIELDS_NOT_IN_RECORD]
  const fields = { prdTaskPump: pumpsOf(body), ...body }
  return {
    sent: Object.fromEntries(Object.entries(body).filter(([key]) => !excluded.includes(key))),
    lists: ORDER_LISTS.map((key) => ({ [key]: fields[key] })),
  }
}

/** Returns the expected fields after a dispatcher has planned the order. */
export function getExpectedPlan(body: Partial<OrderReserveBody> = {}): ExpectedOrder {
  const { ecaScheduler, ecphScheduler, etSchedulerBegin, etSchedulerEnd, priority, remark } = body
  const { mixers, pumpScheduledTimeNotes: pumpTimeRequest } = body
  const plannedValues = {
    ecaScheduler,
    ecphScheduler,
    etSchedulerBegin,
    etSchedulerEnd,
    priority,
    remark,
    pumpTimeRequest,
  }
  return { sent: { ...plannedValues, ...toMixerFields(mixers) }, lists: [{ prdTaskPump: pumpsOf(body) }] }
}

/** Returns the expected fields after a dispatcher has scheduled or rescheduled the order. */
export function getExpectedSchedule(body: Partial<OrderArrangeBody & OrderRearrangeBody> = {}): ExpectedOrder {
  const { arrangeTime, arrangeCA: scheduledCa, arrangeCPH: scheduledEcph, mixers, Mixers, remark } = body
  return { sent: { arrangeTime, scheduledCa, scheduledEcph, remark, ...toMixerFields(mixers ?? Mixers) } }
}

/** Returns undefined if the body contains no pump counts. */
function pumpsOf(counts: Partial<PumpCounts>): OrderBody['prdTaskPump'] {
  if (counts.fixedPumpCount === undefined) return undefined
  return PUMP_COUNT_TYPES.map(([count, type]) => ({ type, quantity: counts[count] ?? 0 }))
}

function toMixerFields(mixers?: readonly string[]) {
  return { prdTaskMixer: mixers?.map((mixerID) => ({ mixerID })) }
}
