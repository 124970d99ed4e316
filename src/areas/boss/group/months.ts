const DAY_MS = 86_400_000
const isoMonth = (time: number) => new Date(time).toISOString().slice(0, 7)

/** Returns the current month in UTC as YYYY-MM. In China, it therefore changes at 8:00 on the first day of a month. */
export function currentMonth(): string {
  return isoMonth(Date.now())
}

/** Returns the last month that users can pick. The current month is available after its first full day. */
export function lastSelectableMonth(): string {
  return isoMonth(Date.now() - DAY_MS)
}

/** Returns the years that users can pick: the current one and the 90 years before it, the latest first. */
export function pastYears(): string[] {
  const year = Number(currentMonth().slice(0, 4))
  return Array.from({ length: 91 }, (_, ago) => String(year - ago))
}
