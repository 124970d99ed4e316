import { DAY_MS } from './clock'
import { countStatistics, formatPeriod, type Period } from './statistics'
import type { World } from './world'

/** Cubic metres that a plant produced in an hour, a day or a month. */
export interface Production {
  date: string
  total: number
  pump: number
  unPump: number
}

/** Returns a plant's production by hour, day or month, including periods without any. */
export function productionOf(world: World, tid: string, timeLimit: string): Production[] {
  const { period, from, to } = getTimeRange(world, timeLimit)
  const valuesByPeriod = new Map(
    countStatistics(world, { tid, obj: 'g', period, from, to }).map((row) => [row.name, row.values]),
  )
  const step = period === 'hourly' ? DAY_MS / 24 : DAY_MS
  const names = new Set<string>()
  for (let time = from; time < to; time += step) names.add(formatPeriod(time, period))
  return [...names].map((name) => {
    const total = valuesByPeriod.get(name)?.['manufactured-cubic-amount'] ?? 0
    const pump = valuesByPeriod.get(name)?.['manufactured-pump-cubic-amount'] ?? 0
    return { date: period === 'hourly' ? `${name.slice(-2)}:00` : name, total, pump, unPump: total - pump }
  })
}

function getTimeRange({ clock }: World, timeLimit: string): { period: Period; from: number; to: number } {
  const now = clock.now().getTime()
  const day = (daysAfterToday: number): number => Date.parse(clock.day(daysAfterToday))
  const year = Number(clock.text().slice(0, 4))
  const startOfYear = (ofYear: number): number => Date.parse(`${ofYear}-01-01T00:00:00+08:00`)
  switch (timeLimit) {
    case 'yesterday':
      return { period: 'hourly', from: day(-1), to: day(0) }
    case 'tenDays':
      return { period: 'daily', from: day(-9), to: now }
    case 'thisMonth':
      return { period: 'daily', from: Date.parse(`${clock.text().slice(0, 7)}-01T00:00:00+08:00`), to: now }
    case 'thisYear':
      return { period: 'monthly', from: startOfYear(year), to: now }
    case 'lastYear':
      return { period: 'monthly', from: startOfYear(year - 1), to: startOfYear(year) }
    default:
      return { period: 'hourly', from: day(0), to: now }
  }
}
