import { getBookTimeFromDateBaseParam } from './bookingPeriods'
import { IsoDateUtil } from '@/util/isoDateUtil'

/** The booking day of a window and the plant's name for that part of the day; empty while an end is open. */
export function bookTime(begin: string | undefined, end: string | undefined): string {
  if (!begin || !end || ![begin, end].every(IsoDateUtil.judgeDateIsValid)) return ''
  const booked = getBookTimeFromDateBaseParam(begin, end)
  return booked && `${booked.bookDate} ${booked.bookTime}`
}
