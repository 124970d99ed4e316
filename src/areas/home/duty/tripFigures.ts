import { useLoginStore } from '@/store/modules/login'
import { useStatisschedulerStore } from '@/store/modules/statisscheduler'
import type { Figure, StatisticsRow } from '@/store/records/statistics'
import type { DutyFigure } from './DutyFigures.vue'

/** Work statistics of a driver or a pumpman. A period without any work has no row. */
export interface TripFigures {
  today?: StatisticsRow
  month?: StatisticsRow
}

export async function fetchTripFigures(obj: 'driver' | 'pumpman'): Promise<TripFigures> {
  const statistics = useStatisschedulerStore()
  const filter = { obj, objectID: useLoginStore().getUserId }
  const [[today], [month]] = await Promise.all([
    statistics.fetchSchedulerTodayStatis({ data: { filter: { ...filter, period: 'daily', start: 0 } } }),
    statistics.fetchSchedulerMonthStatis({ data: { filter: { ...filter, period: 'monthly' } } }),
  ])
  return { today, month }
}

/** This month's statistics, followed by today's. The values are undefined until they have been loaded. */
export function tripFigures(known: TripFigures | undefined, trips: '车次' | '车数'): DutyFigure[] {
  const value = (row: StatisticsRow | undefined, figure: Figure) => known && String(row?.values?.[figure] ?? 0)
  return [
    { title: `本月${trips}`, value: value(known?.month, 'delivery-count'), unit: '车' },
    { title: '本月方量', value: value(known?.month, 'cubic-amount'), unit: '方' },
    { title: `今日${trips}`, value: value(known?.today, 'delivery-count'), unit: '车' },
    { title: '今日方量', value: value(known?.today, 'cubic-amount'), unit: '方' },
  ]
}
