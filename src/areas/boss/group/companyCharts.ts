import { h, type FunctionalComponent } from 'vue'
import { defineChart, type Query, type PanelConfig } from '@/common/charts/analysis'
import { seriesDrawing, type Drawing, type ValueAxis } from '@/common/charts/drawings'
import { byDate, labelsOf, periodTabs } from '@/common/charts/periods'
import { joinTenantIds, tenantName, useBossStore } from '@/store/modules/boss'
import type { GroupTenant, TenantSeries } from '@/store/records/boss'
import { bossRequest, type BossResponses } from '../bossChart'
import ConsumptionPanel from '../ConsumptionPanel.vue'
import { materialTabs } from '../materials'
import { withLeader } from './leader'

/** The format in which a service takes the company IDs. */
type IdFormat = Parameters<typeof joinTenantIds>[1]

export interface GroupResponse<A> {
  companies: readonly GroupTenant[]
  response: A
}

/**
 * Returns a function that fetches the data of all companies in the group, and the companies if they are not loaded yet.
 */
export function fetchForGroup<N extends keyof BossResponses>(
  name: N,
  idFormat: IdFormat,
  key: 'tenants' | 'tenantIds' = 'tenants',
) {
  return async (query: Query, signal: AbortSignal): Promise<GroupResponse<BossResponses[N]>> => {
    const loaded = useBossStore().getBossAllTenants ?? []
    const companies = loaded.length ? loaded : await bossRequest('fetchBossAllTenants')({}, signal)
    return {
      companies,
      response: await bossRequest(name)({ [key]: joinTenantIds(companies, idFormat), ...query }, signal),
    }
  }
}

interface LineOptions {
  formatValue: (value: number) => string
  smooth?: boolean
  axis?: ValueAxis
}

/** The companies' rates are close to each other, so the axis doesn't start at 0. */
const RATE: LineOptions = { formatValue: formatWith(1, '%'), axis: { unit: '%', startsNearMinimum: true } }

/** Draws a line for each company, over the months or the last ten days. */
export function companyLines(
  { companies, response }: GroupResponse<TenantSeries[]>,
  period = '',
  { axis, ...line }: LineOptions,
): Drawing {
  const labels = labelsOf(period)
  const series = response.map(({ tenant_id, value }) => ({
    name: tenantName(tenant_id, companies),
    data: byDate(value, period),
    ...line,
  }))
  /** Index of the latest month or day for which any company has a value. */
  const latest = Math.max(
    0,
    ...series.map(({ data }) => data.reduce((last, value, index) => (value ? index : last), 0)),
  )
  return withLeader(
    seriesDrawing({ labels, comparesCompanies: true, axes: [axis ?? {}], series }),
    labels[latest] ?? '',
    series.map(({ name, data, formatValue }) => ({ name, value: data[latest], formatValue })),
  )
}

type SeriesFetcher = {
  [N in keyof BossResponses]: BossResponses[N] extends TenantSeries[] ? N : never
}[keyof BossResponses]

const YEARS = periodTabs('thisYear', 'lastYear')

function companyChart(
  name: SeriesFetcher,
  idFormat: IdFormat,
  line: LineOptions,
  options: Pick<PanelConfig<unknown>, 'caption' | 'controls'> = { controls: [YEARS] },
) {
  return defineChart<GroupResponse<TenantSeries[]>>({
    ...options,
    load: fetchForGroup(name, idFormat),
    draw: (response, { timeLimit }) => companyLines(response, timeLimit, line),
  })
}

/** Returns a function that formats a value with a fixed number of decimals. */
function formatWith(decimals: number, unit: string) {
  return (value: number) => value.toFixed(decimals) + unit
}

export const CompTenantsContractQty = companyChart('fetchBossTenantsContractQty', 'bare', {
  formatValue: formatWith(0, '个'),
})
export const CompTenantsContractAmount = companyChart('fetchBossTenantsContractAmount', 'bare', {
  formatValue: formatWith(2, '万元'),
})
export const CompTenantsContractNumber = companyChart('fetchBossTenantsContractNumber', 'bare', {
  formatValue: formatWith(2, '万方'),
})
export const CompTenantsContractNeedProvide = companyChart('fetchBossTenantsContractNeedProvide', 'bare', {
  formatValue: formatWith(2, '万方'),
})
export const CompTenantsContractAvgDistance = companyChart('fetchBossTenantsContractAvgDistance', 'bare', {
  formatValue: formatWith(2, '公里'),
})
export const CompTenantsStrengthPassRate = companyChart('fetchBossTenantsStrengthPassRate', 'quoted', RATE)
export const CompTenantsIncomeAnalysis = companyChart('fetchBossTenantsIncomeAnalysis', 'bare', {
  formatValue: (amount) => `${amount} 万元`,
  smooth: true,
})
export const CompTenantsYieldInfo = companyChart(
  'fetchBossTenantsYieldInfo',
  'quoted',
  { formatValue: formatWith(1, '方') },
  { controls: [periodTabs('tenDays', 'thisYear', 'lastYear')] },
)

export const CompTenantsContractOverProportion = defineChart<
  GroupResponse<BossResponses['fetchBossTenantsContractOverProportion']>
>({
  controls: [periodTabs('thisYear', 'lastYear', 'thisMonth')],
  load: fetchForGroup('fetchBossTenantsContractOverProportion', 'bare', 'tenantIds'),
  draw: ({ companies, response: { countAll = [], countFinished = [] } }) => {
    // Both lists contain the companies in the same order.
    const finished = countAll.map(({ value }, index) =>
      value ? (100 * (countFinished[index]?.value ?? 0)) / value : 0,
    )
    const unfinished = countAll.map(({ value }, index) => (value ? 100 - (finished[index] ?? 0) : 0))
    const names = countAll.map(({ tenant_id }) => tenantName(tenant_id, companies))
    const formatValue = formatWith(2, '%')
    return withLeader(
      seriesDrawing({
        labels: names,
        comparesCompanies: true,
        series: [
          { name: '已完成', type: 'bar', data: finished, formatValue },
          { name: '未完成', type: 'bar', data: unfinished, formatValue },
        ],
      }),
      '已完成',
      names.map((name, index) => ({ name, value: finished[index], formatValue })),
    )
  },
})

const grossProfit = defineChart({
  controls: [periodTabs('thisYear', 'lastYear', 'tenDays')],
  load: fetchForGroup('fetchBossTenantsGrossProfit', 'quoted'),
  draw: profitDrawing('grossProfit', { formatValue: formatWith(2, '万元') }),
  more: [{ title: '厂商毛利率分析', draw: profitDrawing('percent', RATE) }],
})

/** The panel has two charts with their own titles, so the title from `kinds.ts` is not used. */
export const CompTenantsGrossProfit: FunctionalComponent = () => h(grossProfit, { title: '厂商毛利分析' })

function profitDrawing(field: 'grossProfit' | 'percent', line: LineOptions) {
  return (
    { companies, response }: GroupResponse<BossResponses['fetchBossTenantsGrossProfit']>,
    { timeLimit }: Query,
  ) => {
    const series = response.map(({ tenant_id, value: rows = [] }) => {
      return { tenant_id, value: rows.map(({ date, [field]: value }) => ({ date, value })) }
    })
    return companyLines({ companies, response: series }, timeLimit, { ...line, smooth: true })
  }
}

const trend = companyChart(
  'fetchBossTenantsConsumeTrend',
  'bare',
  { formatValue: (tons) => `${tons} 万吨`, smooth: true },
  { caption: '按年:', controls: [YEARS, materialTabs] },
)

export const CompTenantsConsumeTrend: FunctionalComponent<{ title?: string }> = ({ title }) =>
  h(ConsumptionPanel, { today: bossRequest('fetchBossTenantsConsumeToday'), trend, title })
