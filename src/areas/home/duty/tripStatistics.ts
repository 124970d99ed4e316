import { useLoginStore } from '@/store/modules/login'
import { useStatisschedulerStore } from '@/store/modules/statisscheduler'
import type { Metric, StatisticsRow } from '@/store/records/statistics'
import type { DutyStatistic } from './DutyHeader.vue'

/** Work statistics of a driver or a pumpman. A period without any work has no row. */
export interface TripStatistics {
  today?: StatisticsRow
  month?: StatisticsRow
}

export async function fetchTripStatistics(obj: 'driver' | 'pumpman'): Promise<TripStatistics> {
  const statistics = useStatisschedulerStore()
  const filter = { obj, objectID: useLoginStore().getUserId }
  // With `start: 0` or without `start`, the server returns the current day or month.
  const [[today], [month]] = await Promise.all([
    statistics.fetchSchedulerTodayStatis({ data: { filter: { ...filter, period: 'daily', start: 0 } } }),
    statistics.fetchSchedulerMonthStatis({ data: { filter: { ...filter, period: 'monthly' } } }),
  ])
  return { today, month }
}

/** This month's statistics, followed by today's. The values are undefined until they have been loaded. */
export function toDutyStatistics(statistics: TripStatistics | undefined, tripsTitle: '车次' | '车数'): DutyStatistic[] {
  const getValue = (row: StatisticsRow | undefined, name: Metric) => statistics && String(row?.values?.[name] ?? 0)
  return [
    { title: `本月${tripsTitle}`, value: getValue(statistics?.month, 'delivery-count'), unit: '车' },
    { title: '本月方量', value: getValue(statistics?.month, 'cubic-amount'), unit: '方' },
    { title: `今日${tripsTitle}`, value: getValue(statistics?.today, 'delivery-count'), unit: '车' },
    { title: '今日方量', value: getValue(statistics?.today, 'cubic-amount'), unit: '方' },
  ]
}
