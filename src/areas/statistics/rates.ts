import type { StatisticsRow } from '@/store/records/statistics'
import { keepOneDecimal } from '@/util/values'

type Values = NonNullable<StatisticsRow['values']>

/** A rate in percent, calculated from the values of a period. */
export interface Rate {
  title: string
  calculate: (values: Values) => number
}

export const MIXING_LINE_UTILIZATION: Rate = {
  title: '楼利用率',
  calculate: (values) => percent(values['plant-utilization'], 1),
}

/** Rates of trucks kept waiting, interrupted supply and returned concrete: the reasons for customer complaints. */
export const COMPLAINT_RATES: readonly Rate[] = [
  {
    title: '压车率',
    calculate: (values) => percent(values['vehicle-accumulated-frequency'], values['delivery-count']),
  },
  {
    title: '断车率',
    calculate: (values) => percent(values['supply-interrupted-frequency'], values['delivery-count']),
  },
  { title: '退料率', calculate: (values) => percent(values['return-amount'], values['cubic-amount']) },
]

function percent(part: number | undefined, total: number | undefined): number {
  return part && total ? keepOneDecimal((100 * part) / total) : 0
}
