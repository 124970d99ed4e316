import { labelsOf, tooltipTitle, countStartedUnits } from '@/common/charts/periods'
import type { ChartOption } from '@/common/charts/renderer'
import { axisTooltip } from '@/common/charts/tooltip'
import type { DatedValue, ProduceSplit } from '@/store/records/boss'
import { formatNum, keepOneDecimal } from '@/util/values'

export type TimeLimit = 'today' | 'yesterday' | 'tenDays' | 'thisYear' | 'lastYear'

const SERIES = { 泵送方量: 'pump', 非泵方量: 'unPump' } as const
export const SERIES_NAMES = Object.keys(SERIES)

/** Chart of a company's production in a period, split into pumped and other volumes. */
export function splitOption(period: TimeLimit, split: ProduceSplit): ChartOption {
  // Removes the unit, such as "月", so that all labels fit on a phone. The selected tab makes the unit clear.
  const labels = labelsOf(period).map((label) => String(parseInt(label, 10)))
  const length = split.pump?.length ?? 0
  // Months without data get an empty bar. Hours and days get one only if the whole period has no data.
  const expectedCount = period === 'thisYear' ? countStartedUnits(period) : labels.length
  const barCount = period.endsWith('Year') || !length ? Math.max(length, expectedCount) : length
  return {
    grid: { top: 12, left: 60, right: 15, bottom: 20 },
    tooltip: axisTooltip((points) => {
      const volumes = points.map(({ series, value }) => ({ series, value: Number(value) }))
      const total = volumes.reduce((sum, { value }) => sum + value, 0)
      return [
        tooltipTitle(period, points[0]?.index ?? 0),
        ...volumes.map(({ series, value }) => `${series}:${formatNum(value)}方`),
        `生产方量:${formatNum(keepOneDecimal(total))}方`,
      ]
    }, 'shadow'),
    xAxis: { type: 'category', data: labels, axisTick: { alignWithLabel: true } },
    yAxis: { type: 'value', splitNumber: 3 },
    series: Object.entries(SERIES).map(([name, kind]) => ({
      type: 'bar',
      stack: 'volume',
      barMaxWidth: 28,
      name,
      data: Array.from({ length: barCount }, (_, index) => keepOneDecimal(split[kind]?.[index]?.value ?? 0)),
    })),
  }
}

export function sumOf(values: readonly Pick<DatedValue, 'value'>[] = []): number {
  return values.reduce((sum, { value = 0 }) => sum + Number(value), 0)
}

/** Text below the chart: the total of the visible series. */
export function splitText(split: ProduceSplit, hidden: readonly string[]): string {
  const visible = Object.entries(SERIES).filter(([name]) => !hidden.includes(name))
  const total = sumOf(visible.flatMap(([, kind]) => split[kind] ?? []))
  const [onlySeries] = visible.length === 1 ? visible : []
  return `累计实际${onlySeries?.[0] ?? '生产方量'}:${keepOneDecimal(total)}方`
}

export interface PeriodTab {
  title: string
  period: TimeLimit
}

/** The period tabs. The pages have different titles for the current year. */
export function productionTabs(thisYear: '今年' | '本年'): readonly [PeriodTab, ...PeriodTab[]] {
  return [
    { title: '今日', period: 'today' },
    { title: '昨天', period: 'yesterday' },
    { title: '十日', period: 'tenDays' },
    { title: thisYear, period: 'thisYear' },
    { title: '去年', period: 'lastYear' },
  ]
}
