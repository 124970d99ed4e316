import type { DutyFigure } from '@/common/duty/DutyFigures.vue'
import type { Figure, StatisticsRow } from '@/store/records/statistics'
import type { DriverFigures } from './useDriverWork'

/** The month above the day; before there is an answer, the figures keep their room. */
export function driverFigures(known: DriverFigures | undefined): DutyFigure[] {
  const value = (row: StatisticsRow | undefined, figure: Figure) => known && String(row?.values?.[figure] ?? 0)
  return [
    { title: '本月车次', value: value(known?.month, 'delivery-count'), unit: '车' },
    { title: '本月方量', value: value(known?.month, 'cubic-amount'), unit: '方' },
    { title: '今日车次', value: value(known?.today, 'delivery-count'), unit: '车' },
    { title: '今日方量', value: value(known?.today, 'cubic-amount'), unit: '方' },
  ]
}
