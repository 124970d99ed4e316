import { h, type FunctionalComponent } from 'vue'
import { defineChart, type Query, type PanelConfig } from '@/common/charts/analysis'
import { seriesDrawing, type Drawing, type ValueAxis } from '@/common/charts/drawings'
import { byDate, labelsOf, periodTabs } from '@/common/charts/periods'
import { joinTenantIds, tenantName, useBossStore } from '@/store/modules/boss'
import type { GroupTenant, TenantSeries } from '@/store/records/boss'
import { from, type Answers } from '../bossChart'
import ConsumptionPanel from '../ConsumptionPanel.vue'
import { materialTabs } from '../materials'
import { withLeader } from './leader'

/** The format in which a service takes the company IDs. */
type IdForm = Parameters<typeof joinTenantIds>[1]

export interface GroupResponse<A> {
  companies: readonly GroupTenant[]
  answer: A
}

/**
 * Returns a function that fetches the data of all companies in the group, and the companies if they are not loaded yet.
 */
export function fetchForGroup<N extends keyof Answers>(
  name: N,
  form: IdForm,
  key: 'tenants' | 'tenantIds' = 'tenants',
) {
  return async (query: Query, signal: AbortSignal): Promise<GroupResponse<Answers[N]>> => {
    const known = useBossStore().getBossAllTenants ?? []
    const companies = known.length ? known : await from('fetchBossAllTenants')({}, signal)
    return { companies, answer: await from(name)({ [key]: joinTenantIds(companies, form), ...query }, signal) }
  }
}

interface Line {
  formatValue: (figure: number) => string
  smooth?: boolean
  axis?: ValueAxis
}

/** The companies' rates are close to each other, so the axis doesn't start at 0. */
const RATE: Line = { formatValue: to(1, '%'), axis: { unit: '%', near: true } }

/** Draws a line for each company, over the months or the last ten days. */
export function companyLines(
  { companies, answer }: GroupResponse<TenantSeries[]>,
  period = '',
  { axis, ...line }: Line,
): Drawing {
  const labels = labelsOf(period)
  const series = answer.map(({ tenant_id, value }) => ({
    name: tenantName(tenant_id, companies),
    data: byDate(value, period),
    ...line,
  }))
  const newest = Math.max(0, ...series.map(({ data }) => data.reduce((last, figure, at) => (figure ? at : last), 0)))
  return withLeader(
    seriesDrawing({ labels, companies: true, axes: [axis ?? {}], series }),
    labels[newest] ?? '',
    series.map(({ name, data, formatValue }) => ({ name, figure: data[newest], formatValue })),
  )
}

type SeriesFetcher = { [N in keyof Answers]: Answers[N] extends TenantSeries[] ? N : never }[keyof Answers]

const YEARS = periodTabs('thisYear', 'lastYear')

function companyChart(
  name: SeriesFetcher,
  form: IdForm,
  line: Line,
  above: Pick<PanelConfig<unknown>, 'caption' | 'controls'> = { controls: [YEARS] },
) {
  return defineChart<GroupResponse<TenantSeries[]>>({
    ...above,
    ask: fetchForGroup(name, form),
    draw: (answer, { timeLimit }) => companyLines(answer, timeLimit, line),
  })
}

/** Returns a function that formats a value with a fixed number of decimals. */
function to(decimals: number, unit: string) {
  return (figure: number) => figure.toFixed(decimals) + unit
}

export const CompTenantsContractQty = companyChart('fetchBossTenantsContractQty', 'bare', { formatValue: to(0, '个') })
export const CompTenantsContractAmount = companyChart('fetchBossTenantsContractAmount', 'bare', {
  formatValue: to(2, '万元'),
})
export const CompTenantsContractNumber = companyChart('fetchBossTenantsContractNumber', 'bare', {
  formatValue: to(2, '万方'),
})
export const CompTenantsContractNeedProvide = companyChart('fetchBossTenantsContractNeedProvide', 'bare', {
  formatValue: to(2, '万方'),
})
export const CompTenantsContractAvgDistance = companyChart('fetchBossTenantsContractAvgDistance', 'bare', {
  formatValue: to(2, '公里'),
})
export const CompTenantsStrengthPassRate = companyChart('fetchBossTenantsStrengthPassRate', 'quoted', RATE)
export const CompTenantsIncomeAnalysis = companyChart('fetchBossTenantsIncomeAnalysis', 'bare', {
  formatValue: (amount) => `${amount} 万元`,
  smooth: true,
})
export const CompTenantsYieldInfo = companyChart(
  'fetchBossTenantsYieldInfo',
  'quoted',
  { formatValue: to(1, '方') },
  { controls: [periodTabs('tenDays', 'thisYear', 'lastYear')] },
)

export const CompTenantsContractOverProportion = defineChart<
  GroupResponse<Answers['fetchBossTenantsContractOverProportion']>
>({
  controls: [periodTabs('thisYear', 'lastYear', 'thisMonth')],
  ask: fetchForGroup('fetchBossTenantsContractOverProportion', 'bare', 'tenantIds'),
  draw: ({ companies, answer: { countAll = [], countFinished = [] } }) => {
    const finished = countAll.map(({ value }, at) => (value ? (100 * (countFinished[at]?.value ?? 0)) / value : 0))
    const open = countAll.map(({ value }, at) => (value ? 100 - (finished[at] ?? 0) : 0))
    const names = countAll.map(({ tenant_id }) => tenantName(tenant_id, companies))
    const formatValue = to(2, '%')
    return withLeader(
      seriesDrawing({
        labels: names,
        companies: true,
        series: [
          { name: '已完成', type: 'bar', data: finished, formatValue: formatValue },
          { name: '未完成', type: 'bar', data: open, formatValue: formatValue },
        ],
      }),
      '已完成',
      names.map((name, at) => ({ name, figure: finished[at], formatValue })),
    )
  },
})

const grossProfit = defineChart({
  controls: [periodTabs('thisYear', 'lastYear', 'tenDays')],
  ask: fetchForGroup('fetchBossTenantsGrossProfit', 'quoted'),
  draw: profitDrawing('grossProfit', { formatValue: to(2, '万元') }),
  more: [{ title: '厂商毛利率分析', draw: profitDrawing('percent', RATE) }],
})

/** The chart has two drawings with their own titles, so the title of the analysis is not used. */
export const CompTenantsGrossProfit: FunctionalComponent = () => h(grossProfit, { title: '厂商毛利分析' })

function profitDrawing(field: 'grossProfit' | 'percent', line: Line) {
  return ({ companies, answer }: GroupResponse<Answers['fetchBossTenantsGrossProfit']>, { timeLimit }: Query) => {
    const series = answer.map(({ tenant_id, value = [] }) => {
      return { tenant_id, value: value.map(({ date, [field]: figure }) => ({ date, value: figure })) }
    })
    return companyLines({ companies, answer: series }, timeLimit, { ...line, smooth: true })
  }
}

const trend = companyChart(
  'fetchBossTenantsConsumeTrend',
  'bare',
  { formatValue: (tons) => `${tons} 万吨`, smooth: true },
  { caption: '按年:', controls: [YEARS, materialTabs] },
)

export const CompTenantsConsumeTrend: FunctionalComponent<{ title?: string }> = ({ title }) =>
  h(ConsumptionPanel, { today: from('fetchBossTenantsConsumeToday'), trend, title })
