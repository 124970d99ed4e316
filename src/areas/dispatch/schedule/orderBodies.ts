import { toInteger } from '@/common/form/numbers'
import { distanceLabel, pumpCount } from '@/common/orders/orderFields'
import type { Order, OrderArrangeBody, OrderOpenBody, OrderReserveBody, PumpCounts } from '@/store/records/order'
import { restoreFormat } from '@/store/requests/normalize'
import { IsoDateUtil } from '@/util/isoDateUtil'

export interface Arrangement {
  bookDate: string
  bookTime: string
  scheduledCa: number | null
  scheduledEcph: number | null
  rmcplants: string[]
  remark: string
}

export function arrangeBody(form: Arrangement): OrderArrangeBody {
  return {
    arrangeTime: IsoDateUtil.strings2Time(form.bookDate, form.bookTime),
    arrangeCA: toInteger(form.scheduledCa) ?? 0,
    arrangeCPH: toInteger(form.scheduledEcph) ?? 0,
    mixers: form.rmcplants,
    remark: form.remark || null,
  }
}

/** Returns whether the plant's pumps must be planned again, because the form changes the time. Ignores seconds. */
export function mustPlanPumpsAgain(order: Order, { bookDate, bookTime }: Arrangement): boolean {
  const { time2LocalDate, time2LocalHourMinute } = IsoDateUtil
  const hasNewTime =
    bookDate !== time2LocalDate(order.arrangeTime) || bookTime !== time2LocalHourMinute(order.arrangeTime)
  return (
    order.pourWay === 'ptpw_pumping' &&
    hasNewTime &&
    (pumpCount(order, 'ptpt_fixed') > 0 || pumpCount(order, 'ptpt_car') > 0)
  )
}

export interface OpeningPlan extends PumpCounts {
  bookDate: string
  bookTime: string
  /** Hours by which the start may be delayed. */
  allowDelay: number | null
  ecaScheduler: number | null
  ecphScheduler: number | null
  /** Note about when the pump cars should arrive. */
  pumpNote: string
  /** Labels of the selected workers. */
  constructionMember: string[]
  priority: number
  rmcplants: string[]
  remark: string
}

interface ReserveOptions {
  /** Whether the plant lets its dispatchers plan the time and the volume. */
  canPlanTime: boolean
  /** Contact IDs of the selected workers. */
  workers: string[]
}

export function reserveBody(
  order: Order,
  form: OpeningPlan,
  { canPlanTime, workers }: ReserveOptions,
): OrderReserveBody {
  const start = IsoDateUtil.strings2Time(form.bookDate, form.bookTime)
  const { truckMountedPumpCount, fixedPumpCount, scTruckMountedPumpCount, selfContainedPumpCount } = form
  return {
    ecaScheduler: canPlanTime ? (toInteger(form.ecaScheduler) ?? 0) : toInteger(order.ecaScheduler),
    ecphScheduler: toInteger(form.ecphScheduler) ?? 0,
    ...(canPlanTime && {
      etSchedulerBegin: start,
      etSchedulerEnd: IsoDateUtil.hourApart2Time(start, form.allowDelay ?? 0),
    }),
    constructionWorker: workers.map((sid) => ({ sid })),
    priority: form.priority,
    mixers: form.rmcplants,
    remark: form.remark || null,
    ...(order.pourWay === 'ptpw_pumping' && {
      truckMountedPumpCount: truckMountedPumpCount ?? 0,
      fixedPumpCount: fixedPumpCount ?? 0,
      scTruckMountedPumpCount: scTruckMountedPumpCount ?? 0,
      selfContainedPumpCount: selfContainedPumpCount ?? 0,
      pumpScheduledTimeNotes: form.pumpNote || null,
    }),
  }
}

export interface Opening {
  reportCa: number | null
  scheduledEcph: number | null
  /** Label of the selected distance; empty for none. */
  totalDistances: string
}

export function openingBody({ prdTaskTotalDist }: Order, form: Opening): OrderOpenBody {
  const selectedLabel = form.totalDistances
  const totalDistances = prdTaskTotalDist?.map((distance) =>
    selectedLabel
      ? { ...distance, isDefault: distanceLabel(distance) === selectedLabel ? (1 as const) : (0 as const) }
      : distance,
  )
  return {
    reportCA: toInteger(form.reportCa) ?? 0,
    arrangeCPH: toInteger(form.scheduledEcph) ?? 0,
    ...(totalDistances && { totalDistances: restoreFormat(totalDistances, 'order:') }),
  }
}
