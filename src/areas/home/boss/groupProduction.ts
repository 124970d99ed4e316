import { byDate, labelsOf, tooltipTitle } from '@/common/charts/periods'
import type { ChartOption } from '@/common/charts/renderer'
import { axisTooltip } from '@/common/charts/tooltip'
import { tenantName } from '@/store/modules/boss'
import type { GroupTenant, TenantSeries } from '@/store/records/boss'
import { formatNum, keepOneDecimal } from '@/util/values'
import { sumOf, type TimeLimit } from './splitProduction'

export const OUTPUTS = [
  { title: '总产量', kind: 'total', totalTitle: '总产量' },
  { title: '泵送量', kind: 'pump', totalTitle: '总泵送量' },
  { title: '非泵量', kind: 'unPump', totalTitle: '总非泵量' },
] as const
export type Output = (typeof OUTPUTS)[number]

/** Chart of the production of each company in a group. */
export function groupOption(
  period: TimeLimit,
  series: readonly TenantSeries[],
  tenants: readonly GroupTenant[],
): ChartOption {
  return {
    grid: { top: 12, left: 60, right: 15, bottom: 20 },
    tooltip: axisTooltip(
      (points) => [
        tooltipTitle(period, points[0]?.index ?? 0),
        ...points.map(({ series, value, color }) => ({
          mark: color,
          text: `${series}：${formatNum(Number(value))} 方`,
        })),
      ],
      'shadow',
    ),
    xAxis: { type: 'category', data: [...labelsOf(period)] },
    yAxis: { type: 'value', splitNumber: 3 },
    series: series.map(({ tenant_id, value }) => ({
      type: 'line',
      smooth: true,
      name: tenantName(tenant_id, tenants),
      data: byDate(value, period),
    })),
  }
}

/** Total of each company by its name. The legend shows it, so that users need not add up the values of a line. */
export function companySums(
  series: readonly TenantSeries[],
  tenants: readonly GroupTenant[],
): Readonly<Record<string, string>> {
  return Object.fromEntries(
    series.map(({ tenant_id, value }) => {
      return [tenantName(tenant_id, tenants), `${formatNum(keepOneDecimal(sumOf(value)))}方`]
    }),
  )
}

/** Text with the total of all companies, including days that the axis does not show. */
export function groupText(period: string, { totalTitle }: Output, series: readonly TenantSeries[]): string {
  const total = sumOf(series.flatMap(({ value = [] }) => value))
  return `${period}各商户累计${totalTitle}：${total.toFixed(2)} 方`
}
