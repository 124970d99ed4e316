import { whole } from '@/common/form/numbers'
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
    arrangeCA: whole(form.scheduledCa) ?? 0,
    arrangeCPH: whole(form.scheduledEcph) ?? 0,
    mixers: form.rmcplants,
    remark: form.remark || null,
  }
}

/** The plant's pumps must be planned again if the order's time changes. Ignores seconds; the form has none. */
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
  allowDelay: number | null
  ecaScheduler: number | null
  ecphScheduler: number | null
  /** Note on when the pump cars are to arrive. */
  pumpNote: string
  constructionMember: string[]
  priority: number
  rmcplants: string[]
  remark: string
}

interface PlanParts {
  /** Whether the plant lets its dispatchers plan the time and the volume. */
  withTime: boolean
  /** Contact IDs of the chosen workers. */
  workers: string[]
}

export function reserveBody(order: Order, form: OpeningPlan, { withTime, workers }: PlanParts): OrderReserveBody {
  const begin = IsoDateUtil.strings2Time(form.bookDate, form.bookTime)
  const { truckMountedPumpCount, fixedPumpCount, scTruckMountedPumpCount, selfContainedPumpCount } = form
  return {
    ecaScheduler: withTime ? (whole(form.ecaScheduler) ?? 0) : whole(order.ecaScheduler),
    ecphScheduler: whole(form.ecphScheduler) ?? 0,
    ...(withTime && {
      etSchedulerBegin: begin,
      etSchedulerEnd: IsoDateUtil.hourApart2Time(begin, form.allowDelay ?? 0),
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
  /** Name of the distance; empty for none. */
  totalDistances: string
}

export function openBody({ prdTaskTotalDist }: Order, form: Opening): OrderOpenBody {
  const chosen = form.totalDistances
  const totalDistances = prdTaskTotalDist?.map((distance) =>
    chosen ? { ...distance, isDefault: distanceLabel(distance) === chosen ? (1 as const) : (0 as const) } : distance,
  )
  return {
    reportCA: whole(form.reportCa) ?? 0,
    arrangeCPH: whole(form.scheduledEcph) ?? 0,
    ...(totalDistances && { totalDistances: restoreFormat(totalDistances, 'order:') }),
  }
}
