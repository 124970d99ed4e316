import dayjs, { type Dayjs } from 'dayjs'

/** A date and time as the servers send it, a date such as 2020-05-01 (in local time), or a `Date`. */
export type DateInput = string | Date | null | undefined

/** Functions for times in Unix seconds and for local dates. */
export const DateUtil = {
  getLocalTimestamp: (): number => dayjs().unix(),
  getTodayTimestamp: (): number => dayjs().startOf('day').unix(),
  getThisMonthTimestamp: (): number => dayjs().startOf('month').unix(),
  getThisYearTimestamp: (): number => dayjs().startOf('year').unix(),
  getLastYearTimestamp: (): number => dayjs().startOf('year').subtract(1, 'year').unix(),
  getLastYearTodayTimestamp,
  getDayAfterToday: (days: number): Date => dayjs().startOf('day').add(days, 'day').toDate(),
  /** Returns the current hour, despite the name. */
  getNextHour: (): number => dayjs().hour(),
  date2Timestamp: (date: DateInput): number => readDate(date).valueOf() / 1000,
  /** Returns 0 for a missing time. A saved session without an expiry time therefore counts as expired at startup. */
  string2Timestamp: (text: string | null | undefined): number => (text ? readDate(text).unix() : 0),
  strings2Timestamp: (date: string, time: string): number => combineDateAndTime(date, time).unix(),
  timestamp2LocalTime: (seconds: number | string) => formatSeconds(seconds, 'YYYY-MM-DD HH:mm'),
  timestamp2LocalTimeSecond: (seconds: number | string) => formatSeconds(seconds, 'YYYY-MM-DD HH:mm:ss'),
  timestamp2LocalHourMinute: (seconds: number | string) => formatSeconds(seconds, 'HH:mm'),
  time2Remaining: (seconds: number): string => (seconds > 60 ? `${Math.round(seconds / 60)}分钟` : `${seconds}秒`),
  getDaysByMonth: (date: Date): number => dayjs(date).daysInMonth(),
  getDate: (date: Date): string => dayjs(date).format('YYYY-MM-DD'),
  /** Compares whole seconds. Returns true if `a` is not later than `b`, and false if either is invalid. */
  compareDateString: (a: DateInput, b: DateInput): boolean => readDate(a).unix() <= readDate(b).unix(),
}

/** Returns an invalid date if the input is missing. The library itself would return the current time. */
export function readDate(date: DateInput): Dayjs {
  return dayjs(date ?? null)
}

/** Returns today's date as YYYY-MM-DD, or the date this many days later. */
export function dayFromToday(days = 0): string {
  return dayjs().add(days, 'day').format('YYYY-MM-DD')
}

/** Formats a time in milliseconds, which some records use. Returns an empty string if the time isn't set. */
export function timeText(milliseconds: number | null | undefined): string {
  return String(DateUtil.timestamp2LocalTime((milliseconds ?? 0) / 1000) || '')
}

/** Combines a local date with a time such as "08:30". */
export function combineDateAndTime(date: string, time: string): Dayjs {
  const [hours, minutes = 0] = time.split(':').map(Number)
  return readDate(date)
    .startOf('day')
    .add(hours ?? 0, 'hour')
    .add(minutes, 'minute')
}

/** On 29 February this gives 1 March of last year. */
function getLastYearTodayTimestamp(): number {
  const now = new Date()
  return dayjs(new Date(now.getFullYear() - 1, now.getMonth(), now.getDate())).unix()
}

/** Servers send 0 for a time that is not set, and callers expect 0 back. */
function formatSeconds(seconds: number | string, format: string): string | 0 {
  const wholeSeconds = Math.trunc(Number(seconds))
  return Number(seconds) === 0 ? 0 : dayjs.unix(wholeSeconds).format(format)
}
