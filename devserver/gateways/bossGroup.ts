import type { EndpointName } from '@/config/endpoints'
import { route, type Route, type SignedInCall } from '../route'
import { getRequestedCompanies, groupOf } from './bosses'
import { createAnalysis, getStableFactor, roundAmount, type Analysis } from './bossAnalysis'
import { MATERIAL_COSTS, TOTAL_MATERIAL_COST, PAID_AT_ONCE } from './bossMoney'
import { passRate, PRICE_PER_CUBIC_METRE, UNDELIVERED_SHARE, TONS_PER_CUBIC_METRE } from './bossProduction'

const TEN_THOUSAND = 10_000

/** Analyses that compare the companies of a group, for its boss. */
export const bossGroup: Route[] = [
  ...createGroupRoutes({
    BOSS_TENANTS_CONTRACT_QTY: ({ series }) =>
      series('contracts', 0.0005).map(({ date, value }) => ({ date, value: Math.ceil(value) })),
    BOSS_TENANTS_CONTRACT_AMOUNT: ({ series }) => series('contract amount', PRICE_PER_CUBIC_METRE),
    BOSS_TENANTS_CONTRACT_NUMBER: ({ series }) => series('contract volume', 1 / TEN_THOUSAND),
    BOSS_TENANTS_CONTRACT_NEED_PROVIDE: ({ series }) => series('volume to come', UNDELIVERED_SHARE / TEN_THOUSAND),
    BOSS_TENANTS_CONTRACT_AVG_DISTANCE: ({ rates }) => rates('distance', (factor) => 18 * factor),
    BOSS_TENANTS_YIELD_INFO: ({ series }) => series('made', 1),
    BOSS_TENANTS_STRENGTH_PASS_RATE: ({ rates }) => rates('strength', (factor) => 100 * passRate(factor)),
    BOSS_TENANTS_INCOME_ANALYSIS: ({ series }) => series('income', PRICE_PER_CUBIC_METRE * PAID_AT_ONCE),
    BOSS_TENANTS_CONSUME_TREND: ({ series, getParam }) => {
      const [material = '', tons = 0] = Object.entries(TONS_PER_CUBIC_METRE)[Number(getParam('materialType')) - 1] ?? []
      return series(material, tons / TEN_THOUSAND)
    },
    BOSS_TENANTS_GROSS_PROFIT: ({ series, values }) => {
      const costs = values('payable', TOTAL_MATERIAL_COST)
      return series('sale', PRICE_PER_CUBIC_METRE).map(({ date, value: sale }, index) => {
        const grossProfit = roundAmount(sale - (costs[index] ?? 0))
        return { date, grossProfit, percent: sale ? roundAmount((100 * grossProfit) / sale) : 0 }
      })
    },
  }),

  route('GET', 'BOSS_TENANTS_CONTRACT_OVER_PROPORTION', (call) => {
    const countAll = getRequestedCompanies(call).map((tid) => {
      return { tenant_id: tid, value: createAnalysis(call, tid).total('contract volume', 1) }
    })
    const finished = countAll.map(({ tenant_id, value }) => ({
      tenant_id,
      value: value * 0.7 * getStableFactor(tenant_id),
    }))
    return { data: { countAll, countFinished: finished } }
  }),
  route('GET', 'BOSS_TENANTS_CONSUME_TODAY', (call) => {
    const companies = groupOf(call).map(({ tid }) => createAnalysis(call, tid))
    const used = Object.entries(TONS_PER_CUBIC_METRE).map(([material, tons]) => {
      return [material, companies.reduce((sum, { total }) => sum + total(material, tons, 'today'), 0)]
    })
    return { data: Object.fromEntries(used) }
  }),
  route('GET', 'BOSS_TENANTS_CONSUME_INFO', (call) =>
    listPerCubicMetre(
      call,
      'perConsumes',
      Object.values(TONS_PER_CUBIC_METRE).map((tons) => tons * 1000),
    ),
  ),
  route('GET', 'BOSS_TENANTS_COST_INFO', (call) =>
    listPerCubicMetre(
      call,
      'perPrice',
      Object.values(MATERIAL_COSTS).map((cost) => cost * TEN_THOUSAND),
    ),
  ),
]

function createGroupRoutes(handlers: Partial<Record<EndpointName, (analysis: Analysis) => unknown>>): Route[] {
  return Object.entries(handlers).map(([endpoint, handler]) =>
    route('GET', endpoint as EndpointName, (call) => ({
      data: getRequestedCompanies(call).map((tid) => ({ tenant_id: tid, value: handler(createAnalysis(call, tid)) })),
    })),
  )
}

function listPerCubicMetre(call: SignedInCall, field: 'perConsumes' | 'perPrice', amounts: number[]) {
  const data = getRequestedCompanies(call).map((tid) => {
    const factor = (key: string) => getStableFactor(tid + createAnalysis(call).getParam('date') + key)
    const value = amounts.map((amount, index) => ({
      material_type: index + 1,
      [field]: roundAmount(amount * factor(String(index))),
    }))
    return { tenantId: tid, aveStrength: roundAmount(32 * factor('strength')), value }
  })
  return { data }
}
