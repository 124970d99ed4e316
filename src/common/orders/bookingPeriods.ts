import dayjs from 'dayjs'
import { useParamStore } from '@/store/modules/param'
import { IsoDateUtil } from '@/util/isoDateUtil'
import { retryUntilLoaded } from '../page/retryUntilLoaded'

const DAY_SECONDS = 86400

/** For forms, which open once the plant's periods are known. */
export function loadBookingPeriods(): Promise<void> {
  return useParamStore().fetchParamOrderBookDurationTime()
}

/** For lists: until the plant's periods arrive, or if they do not, the known ones apply. */
export function requireBookingPeriods(): void {
  void retryUntilLoaded(loadBookingPeriods)()
}

/** The choices of the period picker. */
export function getOrederBookDurationTimeSelectList(): string[] {
  return periods().map(({ name }) => name)
}

/** Start and end of a period on the booked day; empty if the tenant has no such period. */
export function getDateFromBookTimeBaseParam(bookDate: string, period: string): string[] {
  return periods()
    .filter(({ name }) => name === period)
    .flatMap(({ value }) => [timeOn(bookDate, value.start), timeOn(bookDate, value.end)])
}

/** The day of a start time, and the period that contains both times, or at least the start. */
export function getBookTimeFromDateBaseParam(start: string, end: string): { bookDate: string; bookTime: string } | '' {
  if (!start || !end) return ''
  const from = secondsOfDay(start)
  const to = secondsOfDay(end) + (dayjs(end).date() === dayjs(start).date() ? 0 : DAY_SECONDS)
  const whole = periods().filter(({ value }) => from >= value.start && to <= value.end)
  const begun = periods().filter(({ value }) => from >= value.start && from <= value.end)
  // The narrow periods follow the whole day in the list, so the last one that fits is the best.
  const period = whole.pop() ?? begun.pop()
  return { bookDate: dayjs(start).format('YYYY-MM-DD'), bookTime: period?.name ?? '' }
}

/** The day of a booked window, and the plant's name for that part of the day; empty if either end is missing. */
export function bookTime(begin: string | undefined, end: string | undefined): string {
  if (!begin || !end || ![begin, end].every(IsoDateUtil.judgeDateIsValid)) return ''
  const booked = getBookTimeFromDateBaseParam(begin, end)
  return booked && `${booked.bookDate} ${booked.bookTime}`
}

function periods() {
  return useParamStore().getParamOrderBookDurationTime
}

/** Hours beyond 23 fall on the next day. */
function timeOn(day: string, seconds: number): string {
  return dayjs(day)
    .hour(Math.floor(seconds / 3600))
    .minute(Math.floor((seconds % 3600) / 60))
    .second(0)
    .format()
}

function secondsOfDay(time: string): number {
  return dayjs(time).hour() * 3600 + dayjs(time).minute() * 60
}
