import type { ChartOption } from '@/common/charts/renderer'
import { axisTooltip } from '@/common/charts/tooltip'
import type { ScreenLimit, ScreenResult } from '@/store/records/aggregate'
import { lastOf } from '@/util/values'
import { parsePercent } from './sample'

export const CURVE_NAMES = ['筛分值', '识别值', '标准上限', '标准下限'] as const

/**
 * Returns a chart that compares the percentages by sieving and by recognition with the limits of the standard. Sizes
 * without a sieve have no percentage.
 */
export function gradingCurve(sieves: readonly ScreenResult[], limits: readonly Partial<ScreenLimit>[]): ChartOption {
  // Some sieves are named ">4.75" instead of "4.75".
  const findSieve = ({ pore }: Partial<ScreenLimit>) =>
    sieves.find((sieve) => lastOf(sieve.pore.split('>')) === lastOf(pore?.split('>') ?? []))
  const getRate = (limit: Partial<ScreenLimit>, field: 'screenRate' | 'fitRate') => {
    const rate = findSieve(limit)?.[field]
    return rate === undefined ? null : parsePercent(rate)
  }
  const data = [
    limits.map((limit) => getRate(limit, 'screenRate')),
    limits.map((limit) => getRate(limit, 'fitRate')),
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
    series: CURVE_NAMES.map((name, index) => ({
      name,
      type: 'line',
      connectNulls: true,
      data: data[index],
      ...(name.startsWith('标准') && { lineStyle: { type: 'dashed', width: 2 } }),
    })),
  }
}

/** Returns a chart of a value by stone size. */
export function distributionCurve(
  name: string,
  unit: string,
  sizes: readonly string[],
  values: readonly number[],
): ChartOption {
  return {
    grid: { top: 12, left: 50, right: 20, bottom: 24 },
    tooltip: axisTooltip((points) => points.map(({ label, value }) => `${label}: ${String(value)}${unit}`)),
    xAxis: { type: 'category', data: [...sizes] },
    yAxis: { type: 'value', splitNumber: 3 },
    series: [{ name, type: 'line', data: [...values] }],
  }
}
