import type { ChartOption } from '@/common/charts/renderer'
import { axisTooltip } from '@/common/charts/tooltip'
import type { Metric, StatisticsRow } from '@/store/records/statistics'
import { readDate } from '@/util/dateUtil'

const SERIES = { 发货方量: 'cubic-amount', 签收方量: 'valid-cubic-amount' } as const satisfies Record<string, Metric>
export const SERIES_NAMES = Object.keys(SERIES)

/** Chart of the delivered and signed volumes by month. If a month has several rows, the last one is used. */
export function yearOption(rows: readonly StatisticsRow[]): ChartOption {
  const months: (StatisticsRow | undefined)[] = Array.from({ length: 12 })
  for (const row of rows) months[readDate(row.start).month()] = row
  return {
    grid: { top: 12, left: 50, right: 15, bottom: 20 },
    tooltip: axisTooltip(
      (points) => [points[0]?.label ?? '', ...points.map(({ series, value }) => `${series}:${String(value)}`)],
      'shadow',
    ),
    xAxis: { type: 'category', data: months.map((_, index) => `${index + 1}月`), axisTick: { alignWithLabel: true } },
    yAxis: { type: 'value', splitNumber: 3 },
    series: Object.entries(SERIES).map(([name, field]) => ({
      type: 'bar',
      name,
      barWidth: '40%',
      barGap: '0%',
      data: months.map((row) => Math.round(row?.values?.[field] ?? 0)),
    })),
  }
}
