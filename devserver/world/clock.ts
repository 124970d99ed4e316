/** The server's clock. Tests and developers can shift it against the real time. */
export class Clock {
  private shift = 0
  private fixedTime?: number
  /** Called whenever the time has been set. */
  shifted: () => void = () => undefined

  now(): Date {
    return new Date(this.fixedTime ?? Date.now() + this.shift)
  }

  /** Sets the time. The clock continues from there. */
  set(moment: string | number | Date): void {
    this.shift = new Date(moment).getTime() - Date.now()
    this.shifted()
  }

  advance(milliseconds: number): void {
    this.shift += milliseconds
    this.shifted()
  }

  /** Runs a function at a fixed time in the past. */
  at<T>(moment: number, act: () => T): T {
    this.fixedTime = moment
    try {
      return act()
    } finally {
      this.fixedTime = undefined
    }
  }

  /** Returns the time as text with the plants' UTC offset, as the gateways write it. `after` is in milliseconds. */
  text(after = 0): string {
    return toText(new Date(this.now().getTime() + after))
  }

  /** Returns an hour of a day relative to today, in the plants' time zone. */
  day(daysAfterToday: number, hour = 0, minute = 0): string {
    const today = Math.floor((this.now().getTime() + UTC_OFFSET_MS) / DAY) * DAY - UTC_OFFSET_MS
    return toText(new Date(today + daysAfterToday * DAY + (hour * 60 + minute) * 60_000))
  }
}

export const DAY = 86_400_000
const UTC_OFFSET_MS = 8 * 3_600_000

function toText(moment: Date): string {
  return new Date(moment.getTime() + UTC_OFFSET_MS).toISOString().slice(0, 19) + '+08:00'
}
