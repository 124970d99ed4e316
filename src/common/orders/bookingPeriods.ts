import dayjs from 'dayjs'
import { useParamStore } from '@/store/modules/param'
import { IsoDateUtil } from '@/util/isoDateUtil'
import { retryUntilLoaded } from '../page/retryUntilLoaded'

const DAY_SECONDS = 86400

/** Loads the plant's booking periods. Forms in which the user selects a period open only after that. */
export function loadBookingPeriods(): Promise<void> {
  return useParamStore().fetchParamOrderBookDurationTime()
}

/** Loads the booking periods in the background. Until then, screens use the periods that the store already has. */
export function refreshBookingPeriods(): void {
  void retryUntilLoaded(loadBookingPeriods)()
}

/** Returns the names of the periods. Not used by any screen: the forms read them from the store. */
export function getOrederBookDurationTimeSelectList(): string[] {
  return periods().map(({ name }) => name)
}

/** Returns the start and end of a period on the booked day; empty if the plant has no such period. */
export function getDateFromBookTimeBaseParam(bookDate: string, period: string): string[] {
  return periods()
    .filter(({ name }) => name === period)
    .flatMap(({ value }) => [timeOn(bookDate, value.start), timeOn(bookDate, value.end)])
}

/**
 * Returns the day of the start time, and the period that contains both times, or at least the start. The period is
 * empty if there is none. Returns an empty text if a time is missing.
 */
export function getBookTimeFromDateBaseParam(start: string, end: string): { bookDate: string; bookTime: string } | '' {
  if (!start || !end) return ''
  const from = secondsOfDay(start)
  const to = secondsOfDay(end) + (dayjs(end).date() === dayjs(start).date() ? 0 : DAY_SECONDS)
  const containing = periods().filter(({ value }) => from >= value.start && to <= value.end)
  const containingStart = periods().filter(({ value }) => from >= value.start && from <= value.end)
  // The list starts with the whole day, so the last match is the most specific one.
  const period = containing.pop() ?? containingStart.pop()
  return { bookDate: dayjs(start).format('YYYY-MM-DD'), bookTime: period?.name ?? '' }
}

/** Returns the day and the booking period of a time window; empty if either end is missing or invalid. */
export function bookTime(begin: string | undefined, end: string | undefined): string {
  if (!begin || !end || ![begin, end].every(IsoDateUtil.judgeDateIsValid)) return ''
  const booked = getBookTimeFromDateBaseParam(begin, end)
  return booked && `${booked.bookDate} ${booked.bookTime}`
}

function periods() {
  return useParamStore().getParamOrderBookDurationTime
}

/** `seconds` counts from the start of the day. A period can end on the next day. */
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
