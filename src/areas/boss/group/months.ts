const DAY_MS = 86_400_000
const isoMonth = (time: number) => new Date(time).toISOString().slice(0, 7)

/** The current month as YYYY-MM, in UTC like the months of the boss's service. */
export function currentMonth(): string {
  return isoMonth(Date.now())
}

/** The last month that users can pick. The current one is offered as soon as it has a full day. */
export function lastFullMonth(): string {
  return isoMonth(Date.now() - DAY_MS)
}

/** The years that users can pick, from the current one back. */
export function pastYears(): string[] {
  const year = Number(currentMonth().slice(0, 4))
  return Array.from({ length: 91 }, (_, ago) => String(year - ago))
}
