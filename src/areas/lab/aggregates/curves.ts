import type { ChartOption } from '@/common/charts/renderer'
import { axisTooltip } from '@/common/charts/tooltip'
import type { ScreenLimit, ScreenResult } from '@/store/records/aggregate'
import { lastOf } from '@/util/values'
import { percent } from './sample'

export const CURVES = ['筛分值', '识别值', '标准上限', '标准下限'] as const

/** Compares the sieve results with the limits of the standard. Unused sieves leave a gap. */
export function gradingCurve(sieves: readonly ScreenResult[], limits: readonly Partial<ScreenLimit>[]): ChartOption {
  // Some sieves are named ">4.75" instead of "4.75".
  const at = ({ pore }: Partial<ScreenLimit>) =>
    sieves.find((sieve) => lastOf(sieve.pore.split('>')) === lastOf(pore?.split('>') ?? []))
  const rateAt = (limit: Partial<ScreenLimit>, field: 'screenRate' | 'fitRate') => {
    const rate = at(limit)?.[field]
    return rate === undefined ? null : percent(rate)
  }
  const lines = [
    limits.map((limit) => rateAt(limit, 'screenRate')),
    limits.map((limit) => rateAt(limit, 'fitRate')),
    limits.map(({ maxVal = null }) => maxVal),
    limits.map(({ minVal = null }) => minVal),
  ]
  return {
    grid: { top: 20, left: 40, right: 20, bottom: 24 },
    tooltip: axisTooltip((points) => [
      `筛孔尺寸:${points[0]?.label}`,
      ...points.flatMap(({ series, value }) => (value == null ? [] : `${series}:${String(value)}%`)),
    ]),
    xAxis: { type: 'category', data: limits.map(({ pore = '' }) => pore) },
    yAxis: { type: 'value', inverse: true },
    series: CURVES.map((name, line) => ({
      name,
      type: 'line',
      connectNulls: true,
      data: lines[line],
      ...(name.startsWith('标准') && { lineStyle: { type: 'dashed', width: 2 } }),
    })),
  }
}

/** Draws the distribution of a value over the stone sizes. */
export function spread(name: string, unit: string, sizes: readonly string[], figures: readonly number[]): ChartOption {
  return {
    grid: { top: 12, left: 50, right: 20, bottom: 24 },
    tooltip: axisTooltip((points) => points.map(({ label, value }) => `${label}: ${String(value)}${unit}`)),
    xAxis: { type: 'category', data: [...sizes] },
    yAxis: { type: 'value', splitNumber: 3 },
    series: [{ name, type: 'line', data: [...figures] }],
  }
}
