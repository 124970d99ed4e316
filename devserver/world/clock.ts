/** The server's time: the machine's own, shifted by what a test or a developer has set. */
export class Clock {
  private shift = 0
  private fixedTime?: number
  /** Called whenever somebody has set the time. */
  shifted: () => void = () => undefined

  now(): Date {
    return new Date(this.fixedTime ?? Date.now() + this.shift)
  }

  /** Sets the time, which runs on from there. */
  set(moment: string | number | Date): void {
    this.shift = new Date(moment).getTime() - Date.now()
    this.shifted()
  }

  advance(milliseconds: number): void {
    this.shift += milliseconds
    this.shifted()
  }

  /** Runs a function as if it were a moment of the past. */
  at<T>(moment: number, act: () => T): T {
    this.fixedTime = moment
    try {
      return act()
    } finally {
      this.fixedTime = undefined
    }
  }

  /** A date text with the plants' offset, as the gateways write it; `after` is in milliseconds. */
  text(after = 0): string {
    return toText(new Date(this.now().getTime() + after))
  }

  /** The given hour of a day near today, in the plants' time. */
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
