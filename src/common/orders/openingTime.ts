import dayjs from 'dayjs'
import { ref, type Ref } from 'vue'
import { getDateFromBookTimeBaseParam } from './bookingPeriods'
import { DateUtil, dayFromToday } from '@/util/dateUtil'

/**
 * The time at which the supply of an order starts (开盘时间), as entered in a form: a day, and an hour or a booking period.
 */
export interface OpeningTime {
  bookDate: string
  bookTime: string
}

/** Returns a later time if the opening time has passed, otherwise undefined. */
type Postpone = (opening: OpeningTime) => OpeningTime | undefined

export interface OpeningCheck {
  /** Tells the user why the time was changed. */
  remark: Ref<string>
  /**
   * Returns false if the form's time has passed. In this case, passes a later time to `update`, which by default enters
   * it in the form.
   */
  check: (update?: (later: OpeningTime) => void) => boolean
}

export const WHOLE_HOURS = Array.from({ length: 24 }, (_, hour) => `${String(hour).padStart(2, '0')}:00`)

/** Keeps the opening time of a form in the future. */
export function useOpeningCheck(values: OpeningTime, postpone: Postpone, reason: string): OpeningCheck {
  const remark = ref('')
  return {
    remark,
    check(update = (later) => Object.assign(values, later)) {
      const later = postpone(values)
      remark.value = later ? reason : ''
      if (later) update(later)
      return !later
    },
  }
}

/** Postpones opening times that are set by the hour. */
export function postponeToNextHour({ bookDate, bookTime }: OpeningTime): OpeningTime | undefined {
  if (!bookDate || DateUtil.strings2Timestamp(bookDate, bookTime) >= DateUtil.getLocalTimestamp()) return undefined
  const next = dayjs().startOf('hour').add(1, 'hour')
  return { bookDate: next.format('YYYY-MM-DD'), bookTime: next.format('HH:mm') }
}

export const MOVED_TO_TOMORROW = '预约时间必须是未来时间，系统已自动为您调整到第二天'

/** Postpones opening times that are set by booking period, if the whole period has passed. */
export function postponeToTomorrow({ bookDate, bookTime }: OpeningTime): OpeningTime | undefined {
  const [, end] = getDateFromBookTimeBaseParam(bookDate, bookTime)
  if (!end || !dayjs(end).isBefore(dayjs())) return undefined
  return { bookDate: dayFromToday(1), bookTime }
}
