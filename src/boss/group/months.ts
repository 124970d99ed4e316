const DAY = 86_400_000
const isoMonth = (time: number) => new Date(time).toISOString().slice(0, 7)

/** The boss's service counts its months in UTC; this is the current one, as YYYY-MM. */
export function currentMonth(): string {
  return isoMonth(Date.now())
}

/** The last month that can be picked: the current one only once there is a whole day of it. */
export function lastFullMonth(): string {
  return isoMonth(Date.now() - DAY)
}

/** From the current year back, for as long as anybody may ask. */
export function pastYears(): string[] {
  const year = Number(currentMonth().slice(0, 4))
  return Array.from({ length: 91 }, (_, ago) => String(year - ago))
}
