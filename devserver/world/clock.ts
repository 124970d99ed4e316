/** The server's clock. Tests and developers can shift it against the real time. */
export class Clock {
  private shift = 0
  private fixedTime?: number
  /** Called after the time has been set or advanced. */
  onChange: () => void = () => undefined

  now(): Date {
    return new Date(this.fixedTime ?? Date.now() + this.shift)
  }

  /** Sets the time. The clock continues from there. */
  set(moment: string | number | Date): void {
    this.shift = new Date(moment).getTime() - Date.now()
    this.onChange()
  }

  advance(milliseconds: number): void {
    this.shift += milliseconds
    this.onChange()
  }

  /** Runs a function while the clock is stopped at another time. */
  runAt<T>(moment: number, callback: () => T): T {
    this.fixedTime = moment
    try {
      return callback()
    } finally {
      this.fixedTime = undefined
    }
  }

  /** Returns the current time, shifted by `msFromNow`, as the gateways write it: in the plants' time zone. */
  text(msFromNow = 0): string {
    return toText(new Date(this.now().getTime() + msFromNow))
  }

  /** Returns a time of day in the plants' time zone. `daysAfterToday` is negative for earlier days. */
  day(daysAfterToday: number, hour = 0, minute = 0): string {
    const today = Math.floor((this.now().getTime() + UTC_OFFSET_MS) / DAY_MS) * DAY_MS - UTC_OFFSET_MS
    return toText(new Date(today + daysAfterToday * DAY_MS + (hour * 60 + minute) * 60_000))
  }
}

/** Browser tests start at this time, so that they don't depend on the hour at which they run. */
export const E2E_START_TIME = '2026-05-20T10:00:00+08:00'

export const DAY_MS = 86_400_000
const UTC_OFFSET_MS = 8 * 3_600_000

function toText(moment: Date): string {
  return new Date(moment.getTime() + UTC_OFFSET_MS).toISOString().slice(0, 19) + '+08:00'
}
