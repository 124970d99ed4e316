import type { StatisticsRow } from '@/store/records/statistics'
import { keepOneDecimal } from '@/util/values'

type Figures = NonNullable<StatisticsRow['values']>

/** A rate in percent, calculated from the values of a period. */
export interface Rate {
  title: string
  of: (figures: Figures) => number
}

export const PLANT_USE: Rate = { title: '楼利用率', of: (figures) => percent(figures['plant-utilization'], 1) }

/** Rates of trucks kept waiting, interrupted supply and returned concrete: the reasons for customer complaints. */
export const COMPLAINTS: readonly Rate[] = [
  {
    title: '压车率',
    of: (figures) => percent(figures['vehicle-accumulated-frequency'], figures['delivery-count']),
  },
  {
    title: '断车率',
    of: (figures) => percent(figures['supply-interrupted-frequency'], figures['delivery-count']),
  },
  { title: '退料率', of: (figures) => percent(figures['return-amount'], figures['cubic-amount']) },
]

function percent(part: number | undefined, whole: number | undefined): number {
  return part && whole ? keepOneDecimal((100 * part) / whole) : 0
}
