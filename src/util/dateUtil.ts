import dayjs, { type Dayjs } from 'dayjs'

/** A date-time text as the servers send it, a date text (read as a local date) or a date. */
export type DateInput = string | Date | null | undefined

/** Times as Unix seconds, and dates of the phone's own calendar. */
export const DateUtil = {
  getLocalTimestamp: (): number => dayjs().unix(),
  getTodayTimestamp: (): number => dayjs().startOf('day').unix(),
  getThisMonthTimestamp: (): number => dayjs().startOf('month').unix(),
  getThisYearTimestamp: (): number => dayjs().startOf('year').unix(),
  getLastYearTimestamp: (): number => dayjs().startOf('year').subtract(1, 'year').unix(),
  getLastYearTodayTimestamp,
  getDayAfterToday: (days: number): Date => dayjs().startOf('day').add(days, 'day').toDate(),
  /** The current hour; callers take the one after it. */
  getNextHour: (): number => dayjs().hour(),
  date2Timestamp: (date: DateInput): number => readDate(date).valueOf() / 1000,
  /** An absent time counts as the epoch, so a missing expiry has passed. */
  string2Timestamp: (text: string | null | undefined): number => (text ? readDate(text).unix() : 0),
  strings2Timestamp: (date: string, time: string): number => dayOfTime(date, time).unix(),
  timestamp2LocalTime: (seconds: number | string) => formatSeconds(seconds, 'YYYY-MM-DD HH:mm'),
  timestamp2LocalTimeSecond: (seconds: number | string) => formatSeconds(seconds, 'YYYY-MM-DD HH:mm:ss'),
  timestamp2LocalHourMinute: (seconds: number | string) => formatSeconds(seconds, 'HH:mm'),
  time2Remaining: (seconds: number): string => (seconds > 60 ? `${Math.round(seconds / 60)}分钟` : `${seconds}秒`),
  getDaysByMonth: (date: Date): number => dayjs(date).daysInMonth(),
  getDate: (date: Date): string => dayjs(date).format('YYYY-MM-DD'),
  /** True when a is not later than b; false when either cannot be read. */
  compareDateString: (a: DateInput, b: DateInput): boolean => readDate(a).unix() <= readDate(b).unix(),
}

/** An absent date gives an invalid one; the library itself would take the current time. */
export function readDate(date: DateInput): Dayjs {
  return dayjs(date ?? null)
}

/** Today's date as YYYY-MM-DD, or that of a day before or after. */
export function dayFromToday(days = 0): string {
  return dayjs().add(days, 'day').format('YYYY-MM-DD')
}

/** For records that keep their times in milliseconds; empty while a time is not set. */
export function timeText(milliseconds: number | null | undefined): string {
  return String(DateUtil.timestamp2LocalTime((milliseconds ?? 0) / 1000) || '')
}

/** The instant of a local date and an hour text such as "08:30". */
export function dayOfTime(date: string, time: string): Dayjs {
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
  const whole = Math.trunc(Number(seconds))
  return Number(seconds) === 0 ? 0 : dayjs.unix(whole).format(format)
}
