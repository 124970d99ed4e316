import type { PeriodRange } from '@/store/records/statistics'
import { DateUtil } from '@/util/dateUtil'

const DAY_SECONDS = 86400

/** A selected period. Its dates are fixed until the next refresh, so that all pages of a list cover the same days. */
export interface Period {
  range: PeriodRange
  period: 'daily' | 'monthly' | 'yearly'
  /** Start and end in Unix seconds; the end is exclusive. */
  start: number
  end: number
}

interface StatisticsPeriodTab {
  title: string
  range: PeriodRange
}

export const StatisticsPeriodTabs: readonly StatisticsPeriodTab[] = [
  { title: '今日', range: 'today' },
  { title: '昨天', range: 'yesterday' },
  { title: '本月', range: 'month' },
  { title: '本年', range: 'year' },
]

export function periodOf(range: PeriodRange): Period {
  const today = DateUtil.getTodayTimestamp()
  const end = today + DAY_SECONDS
  switch (range) {
    case 'today':
      return { range, period: 'daily', start: today, end }
    case 'yesterday':
      return { range, period: 'daily', start: today - DAY_SECONDS, end: today }
    case 'month':
      return { range, period: 'monthly', start: DateUtil.getThisMonthTimestamp(), end }
    case 'year':
      return { range, period: 'yearly', start: DateUtil.getThisYearTimestamp(), end }
  }
}

/**
 * Returns the first and last second of a period as local times, such as "2024-05-20 23:59:59". Requests for statistics
 * take times in this format in conditions with `@BETWEEN`.
 */
export function formatDateRange({ start, end }: Period): unknown[] {
  return [start, end - 1].map(DateUtil.timestamp2LocalTimeSecond)
}
