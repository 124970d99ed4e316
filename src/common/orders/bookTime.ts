import { getBookTimeFromDateBaseParam } from './bookingPeriods'
import { IsoDateUtil } from '@/util/isoDateUtil'

/** The day of a booked window, and the plant's name for that part of the day; empty if either end is missing. */
export function bookTime(begin: string | undefined, end: string | undefined): string {
  if (!begin || !end || ![begin, end].every(IsoDateUtil.judgeDateIsValid)) return ''
  const booked = getBookTimeFromDateBaseParam(begin, end)
  return booked && `${booked.bookDate} ${booked.bookTime}`
}
