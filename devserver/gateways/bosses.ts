import { GatewayError, route, text, type Route, type SignedInCall } from '../route'
import { productionOf, type Production } from '../world/production'
import type { Tenant } from '../world/types'
import { createAnalysis } from './bossAnalysis'
import { incomeOf } from './bossMoney'
import { PRICE_PER_CUBIC_METRE, UNDELIVERED_SHARE } from './bossProduction'

/** The volume to be delivered is in units of 10,000 cubic metres. */
const TEN_THOUSAND = 10_000

/** Production of a company, or of the group that it heads. */
export const bosses: Route[] = [
  route('GET', 'BOSS_IS_GROUP', ({ session, tenant }) => ({
    data: { tenant_id: session.tid, group_id: tenant?.groupID ?? '' },
  })),
  route('GET', 'BOSS_ALL_TENANTS', (call) => ({
    data: groupOf(call).map(({ tid, name }) => ({ tenant_id: tid, tenant_name: name })),
  })),

  route('GET', 'BOSS_PRODUCE_ALL', (call) => {
    const analysis = createAnalysis(call)
    const yearSales = analysis.total('sale', PRICE_PER_CUBIC_METRE, 'thisYear')
    const yearDeliveryQty = analysis.values('volume to come', UNDELIVERED_SHARE / TEN_THOUSAND, 'thisYear').at(-1) ?? 0
    return {
      data: {
        ...totalsOf(call, [call.session.tid]),
        yearDeliveryQty,
        yearSales,
        yearRebate: incomeOf(analysis, 'thisYear'),
      },
    }
  }),
  route('GET', 'BOSS_PRODUCE_COUNT', ({ world, session, query }) => {
    const periods = productionOf(world, session.tid, text(query.timeLimit))
    return { data: { pump: valuesOf(periods, 'pump'), unPump: valuesOf(periods, 'unPump') } }
  }),

  route('GET', 'BOSS_TENANTS_PRODUCE_ALL', (call) => ({ data: totalsOf(call, getRequestedCompanies(call)) })),
  route('GET', 'BOSS_TENANTS_PRODUCE_COUNT', (call) => {
    const { timeLimit, produceType } = call.query
    const kind = produceType === 'pump' || produceType === 'unPump' ? produceType : 'total'
    const data = getRequestedCompanies(call).map((tid) => {
      const periods = productionOf(call.world, tid, text(timeLimit))
      return { tenant_id: tid, value: periods.map(({ date, [kind]: value }) => ({ date, value })) }
    })
    return { data }
  }),
]

export function groupOf({ world, session }: SignedInCall): Tenant[] {
  return world.tenants.rows.filter(({ groupID }) => groupID === session.tid)
}

/** Returns the ids of the requested companies, which may be quoted. All must belong to the caller's group. */
export function getRequestedCompanies(call: SignedInCall): string[] {
  const tids = text(call.query.tenants ?? call.query.tenantIds)
    .replaceAll("'", '')
    .split(',')
    .filter(Boolean)
  const members = groupOf(call).map(({ tid }) => tid)
  if (!tids.every((tid) => members.includes(tid))) throw new GatewayError('tenant access denied')
  return tids
}

function totalsOf({ world }: SignedInCall, tids: string[]): Record<'todayQty' | 'monthQty' | 'yearQty', number> {
  const sum = (rows: Production[]): number => rows.reduce((all, { total }) => all + total, 0)
  const sumOverCompanies = (count: (tid: string) => number): number =>
    tids.reduce((total, tid) => total + count(tid), 0)
  return {
    todayQty: sumOverCompanies((tid) => sum(productionOf(world, tid, 'today'))),
    monthQty: sumOverCompanies((tid) => sum(productionOf(world, tid, 'thisYear').slice(-1))),
    yearQty: sumOverCompanies((tid) => sum(productionOf(world, tid, 'thisYear'))),
  }
}

function valuesOf(periods: Production[], kind: 'pump' | 'unPump'): { value: number }[] {
  return periods.map(({ [kind]: value }) => ({ value }))
}
