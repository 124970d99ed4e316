import type { ChartOption } from '@/common/charts/renderer'
import { axisTooltip } from '@/common/charts/tooltip'
import { tenantName } from '@/store/modules/boss'
import type { GroupTenant, TenantSeries } from '@/store/records/boss'
import { AXES, type TimeLimit } from './splitProduction'

export const OUTPUTS = [
  { title: '总产量', kind: 'total', sum: '总产量' },
  { title: '泵送量', kind: 'pump', sum: '总泵送量' },
  { title: '非泵量', kind: 'unPump', sum: '总非泵量' },
] as const
export type Output = (typeof OUTPUTS)[number]

/** What each company of a group produced in a period. */
export function groupOption(
  period: TimeLimit,
  series: readonly TenantSeries[],
  tenants: readonly GroupTenant[],
  now = new Date(),
): ChartOption {
  const { labels, unit, placeOf, known } = placesOf(period, now)
  return {
    grid: { top: 12, left: 60, right: 15, bottom: 20 },
    tooltip: axisTooltip(
      (points) => [
        AXES[period].lead(points[0]?.label.replace(unit, '') ?? ''),
        ...points.map(({ series, value, color }) => ({ mark: color, text: `${series}：${String(value)} 方` })),
      ],
      'shadow',
    ),
    xAxis: { type: 'category', data: labels.map((label) => label + unit) },
    yAxis: { type: 'value', splitNumber: 3 },
    series: series.map(({ tenant_id, value: dated }) => {
      const data = Array.from({ length: known }, () => 0)
      for (const { date, value } of dated) {
        const place = placeOf(String(date))
        if (place >= 0) data[place] = value
      }
      return { type: 'line', smooth: true, name: tenantName(tenant_id, tenants), data }
    }),
  }
}

/** Everything that was produced, also on days that the axis does not show. */
export function groupText(period: string, { sum }: Output, series: readonly TenantSeries[]): string {
  const total = series.flatMap(({ value }) => value).reduce((all, { value }) => all + value, 0)
  return `${period}各商户累计${sum}：${total.toFixed(2)} 方`
}

function placesOf(period: TimeLimit, now: Date) {
  const labels = AXES[period].labels()
  const lastTwo = (date: string) => Number(date.slice(-2))
  if (period === 'today' || period === 'yesterday') {
    const known = period === 'today' ? now.getHours() + 1 : 24
    return { labels, unit: '', known, placeOf: (date: string) => parseInt(date, 10) }
  }
  if (period === 'tenDays') {
    return { labels, unit: '号', known: 10, placeOf: (date: string) => labels.indexOf(String(lastTwo(date))) }
  }
  const known = period === 'thisYear' ? now.getMonth() + 1 : 12
  return { labels, unit: '月', known, placeOf: (date: string) => lastTwo(date) - 1 }
}
