import type { EndpointName } from '@/config/endpoints'
import { route, type Route, type SignedInCall } from '../route'
import { askedCompanies, groupOf } from './bosses'
import { askedBy, sway, tidy, type Asked } from './bossFigures'
import { COSTS, MATERIALS, PAID_AT_ONCE } from './bossMoney'
import { passRate, SALE, TO_COME, TONS } from './bossOutput'

const WAN = 10_000

/** Figures of a group's companies side by side, for the boss of the group. */
export const bossGroup: Route[] = [
  ...ofEach({
    BOSS_TENANTS_CONTRACT_QTY: ({ course }) =>
      course('contracts', 0.0005).map(({ date, value }) => ({ date, value: Math.ceil(value) })),
    BOSS_TENANTS_CONTRACT_AMOUNT: ({ course }) => course('contract amount', SALE),
    BOSS_TENANTS_CONTRACT_NUMBER: ({ course }) => course('contract volume', 1 / WAN),
    BOSS_TENANTS_CONTRACT_NEED_PROVIDE: ({ course }) => course('volume to come', TO_COME / WAN),
    BOSS_TENANTS_CONTRACT_AVG_DISTANCE: ({ rates }) => rates('distance', (chance) => 18 * chance),
    BOSS_TENANTS_YIELD_INFO: ({ course }) => course('made', 1),
    BOSS_TENANTS_STRENGTH_PASS_RATE: ({ rates }) => rates('strength', (chance) => 100 * passRate(chance)),
    BOSS_TENANTS_INCOME_ANALYSIS: ({ course }) => course('income', SALE * PAID_AT_ONCE),
    BOSS_TENANTS_CONSUME_TREND: ({ course, text }) => {
      const [material = '', tons = 0] = Object.entries(TONS)[Number(text('materialType')) - 1] ?? []
      return course(material, tons / WAN)
    },
    BOSS_TENANTS_GROSS_PROFIT: ({ course, values }) => {
      const costs = values('payable', MATERIALS)
      return course('sale', SALE).map(({ date, value: sale }, at) => {
        const grossProfit = tidy(sale - (costs[at] ?? 0))
        return { date, grossProfit, percent: sale ? tidy((100 * grossProfit) / sale) : 0 }
      })
    },
  }),

  route('GET', 'BOSS_TENANTS_CONTRACT_OVER_PROPORTION', (call) => {
    const countAll = askedCompanies(call).map((tid) => {
      return { tenant_id: tid, value: askedBy(call, tid).total('contract volume', 1) }
    })
    const finished = countAll.map(({ tenant_id, value }) => ({ tenant_id, value: value * 0.7 * sway(tenant_id) }))
    return { data: { countAll, countFinished: finished } }
  }),
  route('GET', 'BOSS_TENANTS_CONSUME_TODAY', (call) => {
    const companies = groupOf(call).map(({ tid }) => askedBy(call, tid))
    const used = Object.entries(TONS).map(([material, tons]) => {
      return [material, companies.reduce((sum, { total }) => sum + total(material, tons, 'today'), 0)]
    })
    return { data: Object.fromEntries(used) }
  }),
  route('GET', 'BOSS_TENANTS_CONSUME_INFO', (call) =>
    perVolume(
      call,
      'perConsumes',
      Object.values(TONS).map((tons) => tons * 1000),
    ),
  ),
  route('GET', 'BOSS_TENANTS_COST_INFO', (call) =>
    perVolume(
      call,
      'perPrice',
      Object.values(COSTS).map((cost) => cost * WAN),
    ),
  ),
]

function ofEach(answers: Partial<Record<EndpointName, (asked: Asked) => unknown>>): Route[] {
  return Object.entries(answers).map(([address, answer]) =>
    route('GET', address as EndpointName, (call) => ({
      data: askedCompanies(call).map((tid) => ({ tenant_id: tid, value: answer(askedBy(call, tid)) })),
    })),
  )
}

function perVolume(call: SignedInCall, field: 'perConsumes' | 'perPrice', amounts: number[]) {
  const data = askedCompanies(call).map((tid) => {
    const chance = (of: string) => sway(tid + askedBy(call).text('date') + of)
    const value = amounts.map((amount, at) => ({ material_type: at + 1, [field]: tidy(amount * chance(String(at))) }))
    return { tenantId: tid, aveStrength: tidy(32 * chance('strength')), value }
  })
  return { data }
}
