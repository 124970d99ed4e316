import { hourOrMonth, groupRowsByPosition } from '@/common/charts/groupRowsByPosition'
import type { ChartOption } from '@/common/charts/renderer'
import { axisTooltip } from '@/common/charts/tooltip'
import type { StatisticsRow } from '@/store/records/statistics'
import { DateUtil, readDate } from '@/util/dateUtil'
import { formatNum, keepOneDecimal } from '@/util/values'

/** The bars of a sales chart, and the assignment of rows to bars. */
export interface SalesAxis {
  labels: string[]
  getBarIndex: (row: StatisticsRow) => number
  /** Returns the name of a bar's period. */
  getPeriodName: (index: number) => string
}

/** One bar for every two hours. */
export function hoursOfDay(): SalesAxis {
  return {
    labels: Array.from({ length: 12 }, (_, index) => String(2 * index)),
    getBarIndex: (row) => Math.floor(hourOrMonth(row) / 2),
    getPeriodName: (index) => `${2 * index}:00~${2 * index + 1}:59`,
  }
}

export function daysOfMonth(now = new Date()): SalesAxis {
  return {
    labels: numbersTo(DateUtil.getDaysByMonth(now)),
    getBarIndex: ({ start }) => readDate(start).date() - 1,
    getPeriodName: (index) => `${now.getMonth() + 1}月${index + 1}号`,
  }
}

export function monthsOfYear(): SalesAxis {
  return {
    labels: numbersTo(12),
    getBarIndex: (row) => hourOrMonth(row) - 1,
    getPeriodName: (index) => `${index + 1}月`,
  }
}

function numbersTo(count: number): string[] {
  return Array.from({ length: count }, (_, index) => String(index + 1))
}

/** Returns the cubic metres that customers have signed for. */
export function soldVolume(rows: readonly StatisticsRow[]): number {
  return keepOneDecimal(rows.reduce((sum, { values }) => sum + (values?.['valid-cubic-amount'] ?? 0), 0))
}

export function salesOption(
  rows: readonly StatisticsRow[],
  { labels, getBarIndex, getPeriodName }: SalesAxis,
): ChartOption {
  return {
    grid: { top: 12, left: 60, right: 15, bottom: 20 },
    tooltip: axisTooltip(
      ([bar]) => (bar ? [getPeriodName(bar.index), `销售方量：${formatNum(Number(bar.value))}方`] : []),
      'shadow',
    ),
    xAxis: { type: 'category', data: labels, axisTick: { show: false } },
    yAxis: { type: 'value', splitNumber: 3 },
    series: [
      {
        type: 'bar',
        barWidth: '60%',
        barMaxWidth: 28,
        data: groupRowsByPosition(rows, labels.length, getBarIndex).map(soldVolume),
      },
    ],
  }
}
