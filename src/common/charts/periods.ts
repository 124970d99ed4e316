import type { DatedValue, Series } from '@/store/records/boss'
import { DateUtil } from '@/util/dateUtil'
import type { TabRow } from './analysis'

const PERIODS = { today: '今日', thisMonth: '本月', thisYear: '今年', lastYear: '去年', tenDays: '十日' } as const
type Period = keyof typeof PERIODS

/** Returns a row of tabs for these periods. The first one is chosen initially. */
export function periodTabs(...periods: Period[]): TabRow {
  return { key: 'timeLimit', tabs: periods.map((value) => ({ title: PERIODS[value], value })) }
}

const hours: readonly string[] = Array.from({ length: 24 }, (_, hour) => String(hour))

export const months: readonly string[] = Array.from({ length: 12 }, (_, index) => `${index + 1}月`)

/** Returns labels for the last ten days, from the oldest to today. */
export function tendayDate(): string[] {
  return Array.from({ length: 10 }, (_, index) => `${DateUtil.getDayAfterToday(index - 9).getDate()}号`)
}

export function labelsOf(period = ''): readonly string[] {
  if (period === 'tenDays') return tendayDate()
  return isSingleDay(period) ? hours : months
}

/** Returns the tooltip's title for a position on the axis: a range such as "8:00~8:59", a day or a month. */
export function tooltipTitle(period: string, position: number): string {
  const label = labelsOf(period)[position] ?? ''
  return isSingleDay(period) ? `${label}:00~${label}:59` : label
}

function isSingleDay(period: string): boolean {
  return period === 'today' || period === 'yesterday'
}

/** Returns how many hours, days or months of a period have started. */
export function countStartedUnits(period = ''): number {
  const now = new Date()
  if (period === 'today') return now.getHours() + 1
  return period === 'thisYear' ? now.getMonth() + 1 : labelsOf(period).length
}

/** Returns the values in the order of the list, which begins with January or the oldest day. Ignores their dates. */
export function byPosition(values: Series = []): (number | undefined)[] {
  return values.map((item) => {
    const value = typeof item === 'object' ? item.value : item
    return value === undefined ? undefined : Number(value)
  })
}

/** Places each value at its hour, day or month. Missing values become 0, and values outside the period are dropped. */
export function byDate(values: readonly DatedValue[] = [], period = '', count = countStartedUnits(period)): number[] {
  const result = Array.from({ length: count }, () => 0)
  const days = period === 'tenDays' ? tendayDate() : []
  for (const { date, value = 0 } of values) {
    const position = isSingleDay(period)
      ? hourOf(date)
      : days.length
        ? days.indexOf(`${dayOrMonth(date)}号`)
        : dayOrMonth(date) - 1
    if (position in result) result[position] = Number(value)
  }
  return result
}

/** Accepts numbers and times such as "14:00". */
function hourOf(date: string | number): number {
  return parseInt(String(date), 10)
}

/** Returns the last two digits of a date: its day or its month. */
export function dayOrMonth(date: string): number {
  return Number(date.slice(-2))
}
