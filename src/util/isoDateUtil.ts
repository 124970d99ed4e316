import { combineDateAndTime, readDate, type DateInput } from './dateUtil'

/** Functions for times in the format of the servers, such as 2020-05-01T08:00:00+08:00. */
export const IsoDateUtil = {
  judgeDateIsValid,
  /** Returns the number of full days from `a` to `b`. */
  apartDateString: (a: string, b: string): number => Math.trunc(secondsApart(a, b) / 86400),
  /**
   * Returns the number of full hours from `a` to `b`. With the extra second, a span that is one second short of an hour
   * counts as a full one.
   */
  apartHourString: (a: string, b: string): number => Math.trunc((secondsApart(a, b) + 1) / 3600),
  hourApart2Time,
  strings2Time: (date: string, time: string): string => combineDateAndTime(date, time).format(),
  time2LocalTime: (time: DateInput) => formatTime(time, 'YYYY-MM-DD HH:mm'),
  time2LocalTimeSecond: (time: DateInput) => formatTime(time, 'YYYY-MM-DD HH:mm:ss'),
  time2NoYearLocalTimeMinute: (time: DateInput) => formatTime(time, 'MM-DD HH:mm'),
  time2NoYearLocalTimeSecond: (time: DateInput) => formatTime(time, 'MM-DD HH:mm:ss'),
  time2LocalDate: (time: DateInput) => formatTime(time, 'YYYY-MM-DD'),
  time2LocalHourMinute: (time: DateInput) => formatTime(time, 'HH:mm'),
}

/** Servers send the year 1 or the epoch for a time that is not set. */
function judgeDateIsValid(time: DateInput): boolean {
  return readDate(time).valueOf() > 0
}

function secondsApart(a: string, b: string): number {
  return readDate(b).unix() - readDate(a).unix()
}

/** Returns the time this many hours later. */
function hourApart2Time(time: string, hours: number): string {
  return (
    time &&
    readDate(time)
      .add(hours * 3600, 'second')
      .format()
  )
}

function formatTime(time: DateInput, format: string): string {
  return judgeDateIsValid(time) ? readDate(time).format(format) : ''
}
