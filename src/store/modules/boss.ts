import { defineStore } from 'pinia'
import { ApiEndpoints, type EndpointName } from '@/config/endpoints'
import type { BossStatistics, GroupTenant } from '../records/boss'
import { request } from '../requests/request'
import type { ApiActionPayload, ApiEnvelope, Value } from '../types'

/**
 * The store's members are generated from this table. For example, the row `hrCount` defines the state property `hrCount`,
 * the getter `getBossHrCount`, and the actions `setBossHrCount` and `fetchBossHrCount`. To find the row of a member,
 * search for its name without the prefix.
 *
 * Each row has the name of the members, the endpoint, and the name of the `fetch…` action if that differs.
 */
const STATISTICS = {
  produceAll: ['BossProduceAll', 'BOSS_PRODUCE_ALL'],
  produceCount: ['BossProduceCount', 'BOSS_PRODUCE_COUNT'],
  purchaseCount: ['BossPurchaseCount', 'BOSS_PURCHASE_COUNT', 'BossPerchageCount'],
  suppliers: ['Suppliers', 'BOSS_SUPPLIERS'],
  supplierProportion: ['BossSupplierProportion', 'BOSS_SUPPLIER_PROPORTION'],
  financeProportion: ['BossFinanceProportion', 'BOSS_FINANCE_PROPORTION'],
  allProportion: ['BossAllProportion', 'BOSS_ALL_PROPORTION'],
  cementPrice: ['BossCementPrice', 'BOSS_CEMENT_PRICE'],
  concretePrice: ['BossConcretePrice', 'BOSS_CONCRETE_PRICE'],
  contractQty: ['BossContractQty', 'BOSS_CONTRACT_QTY'],
  contractAmount: ['BossContractAmount', 'BOSS_CONTRACT_AMOUNT'],
  contractNumber: ['BossContractNumber', 'BOSS_CONTRACT_NUMBER'],
  contractAvgDistance: ['BossContractAvgDistance', 'BOSS_CONTRACT_AVG_DISTANCE'],
  arrearsCustomers: ['BossArrearsCustomers', 'BOSS_ARREARS_CUSTOMERS'],
  creditCustomers: ['BossCreditCustomers', 'BOSS_CREDIT_CUSTOMERS'],
  produceDaily: ['BossProduceDaily', 'BOSS_PRODUCE_DAILY'],
  produceAnnual: ['BossProduceAnnual', 'BOSS_PRODUCE_ANNUAL'],
  incomeAmount: ['BossIncomeAmount', 'BOSS_INCOME_AMOUNT'],
  incomeList: ['BossIncomeList', 'BOSS_INCOME_LIST'],
  incomeAnalysis: ['BossIncomeAnalysis', 'BOSS_INCOME_ANALYSIS'],
  hrCount: ['BossHrCount', 'BOSS_HR_COUNT'],
  lastHrs: ['BossLastHrs', 'BOSS_LAST_HRS'],
  riskEnterprisesForJudicial: ['RiskEnterprisesForJudicial', 'BOSS_RISK_ENTERPRISES'],
  risksForJudicial: ['BossRisksForJudicial', 'BOSS_RISKS'],
  riskEnterprisesForBusiness: ['RiskEnterprisesForBusiness', 'BOSS_RISK_ENTERPRISES'],
  risksForBusiness: ['BossRisksForBusiness', 'BOSS_RISKS'],
  contractTypeProportion: ['BossContractTypeProportion', 'BOSS_CONTRACT_TYPE_PROPORTION'],
  expectedStrength: ['ExpectedStrength', 'BOSS_EXPECTED_STRENGTH'],
  strengthNormalDistribution: ['BossStrengthNormalDistribution', 'BOSS_STRENGTH_NORMAL_DISTRIBUTION'],
  strengthPassRate: ['BossStrengthPassRate', 'BOSS_STRENGTH_PASS_RATE'],
  materialQualitySuppliers: ['MaterialQualitySuppliers', 'BOSS_MATERIAL_QUALITY_SUPPLIERS'],
  materialPassRate: ['BossMaterialPassRate', 'BOSS_MATERIAL_PASS_RATE'],
  consumeTrend: ['BossConsumeTrend', 'BOSS_CONSUME_TREND'],
  consumeToday: ['BossConsumeToday', 'BOSS_CONSUME_TODAY'],
  grossProfit: ['BossGrossProfit', 'BOSS_GROSS_PROFIT'],
  lastFinanceTotal: ['LastFinanceTotal', 'BOSS_LAST_FINANCE_TOTAL'],
  financeTotalInfo: ['BossFinanceTotalInfo', 'BOSS_FINANCE_TOTAL_INFO'],
  riskDispute: ['BossRiskDispute', 'BOSS_RISKS_DISPUTE'],
  contractOverProportion: ['BossContractOverProportion', 'BOSS_CONTRACT_OVER_PROPORTION'],
  contractNeedProvide: ['BossContractNeedProvide', 'BOSS_CONTRACT_NEED_PROVIDE'],
  expensesCount: ['BossExpensesCount', 'BOSS_EXPENSES_COUNT'],
  priceArea: ['BossPriceArea', 'BOSS_PRICE_AREA'],
  priceCompared: ['BossPriceCompared', 'BOSS_PRICE_COMPARED'],
  priceInfo: ['BossPriceInfo', 'BOSS_PRICE_INFO'],
  areaInfo: ['BossAreaInfo', 'BOSS_AREA_INFO'],
  qualityAccident: ['BossQualityAccident', 'BOSS_QUALITY_ACCIDENT'],
  purchasePriceTrend: ['BossPurchasePriceTrend', 'BOSS_PURCHASE_PRICE_TREND'],
  incomeSource: ['BossIncomeSource', 'BOSS_INCOME_SOURCE'],
  allTenants: ['BossAllTenants', 'BOSS_ALL_TENANTS'],
  tenantsStrengthPassRate: ['BossTenantsStrengthPassRate', 'BOSS_TENANTS_STRENGTH_PASS_RATE'],
  tenantsYieldInfo: ['BossTenantsYieldInfo', 'BOSS_TENANTS_YIELD_INFO'],
  tenantsConsumeToday: ['BossTenantsConsumeToday', 'BOSS_TENANTS_CONSUME_TODAY'],
  tenantsConsumeTrend: ['BossTenantsConsumeTrend', 'BOSS_TENANTS_CONSUME_TREND'],
  tenantsCostInfo: ['BossTenantsCostInfo', 'BOSS_TENANTS_COST_INFO'],
  tenantsConsumeInfo: ['BossTenantsConsumeInfo', 'BOSS_TENANTS_CONSUME_INFO'],
  tenantsGrossProfit: ['BossTenantsGrossProfit', 'BOSS_TENANTS_GROSS_PROFIT'],
  tenantsContractQty: ['BossTenantsContractQty', 'BOSS_TENANTS_CONTRACT_QTY'],
  tenantsContractAmount: ['BossTenantsContractAmount', 'BOSS_TENANTS_CONTRACT_AMOUNT'],
  tenantsContractNumber: ['BossTenantsContractNumber', 'BOSS_TENANTS_CONTRACT_NUMBER'],
  tenantsContractNeedProvide: ['BossTenantsContractNeedProvide', 'BOSS_TENANTS_CONTRACT_NEED_PROVIDE'],
  tenantsContractAvgDistance: ['BossTenantsContractAvgDistance', 'BOSS_TENANTS_CONTRACT_AVG_DISTANCE'],
  tenantsContractOverProportion: ['BossTenantsContractOverProportion', 'BOSS_TENANTS_CONTRACT_OVER_PROPORTION'],
  tenantsIncomeAnalysis: ['BossTenantsIncomeAnalysis', 'BOSS_TENANTS_INCOME_ANALYSIS'],
  tenantsProduceAll: ['BossTenantsProduceAll', 'BOSS_TENANTS_PRODUCE_ALL'],
  tenantsProduceCount: ['BossTenantsProduceCount', 'BOSS_TENANTS_PRODUCE_COUNT'],
} as const satisfies Record<keyof BossStatistics, readonly [name: string, endpoint: EndpointName, fetchName?: string]>

/** Long, because statistics of several years or of a whole group can take the service minutes. */
const STATISTICS_TIMEOUT_MS = 180_000

/** Requests for these never send the caller's query. */
const WITHOUT_QUERY: readonly StateKey[] = [
  'suppliers',
  'riskEnterprisesForJudicial',
  'riskEnterprisesForBusiness',
  'expectedStrength',
  'materialQualitySuppliers',
  'incomeSource',
  'allTenants',
]

type Rows = typeof STATISTICS
type StateKey = keyof Rows
type FetchName<S extends StateKey> = Rows[S] extends readonly [string, string, infer Name extends string]
  ? Name
  : Rows[S][0]
type State = { [S in StateKey]: BossStatistics[S] | undefined }
type Getters = { [S in StateKey as `get${Rows[S][0]}`]: (state: State) => State[S] }
type Setters = { [S in StateKey as `set${Rows[S][0]}`]: (reply: Value<ApiEnvelope<BossStatistics[S]>>) => void }
/** Each returns its own response, because a later request may overwrite the state before the caller reads it. */
type Fetchers = { [S in StateKey as `fetch${FetchName<S>}`]: (payload: ApiActionPayload) => Promise<BossStatistics[S]> }

/** Statistics for managers, about one company or a group of companies. */
export const useBossStore = defineStore('boss', {
  state: () => ({
    ...({} as State),
    ...Object.fromEntries(Object.keys(STATISTICS).map((key) => [key, []])),
    // Unlike the others, these two don't start as empty lists. No screen reads them from the store.
    purchaseCount: {} as State['purchaseCount'],
    concretePrice: undefined as State['concretePrice'],
    /** True if the user's company is the head of a group. */
    isGroup: false,
  }),

  getters: {
    getBossIsGroup: (state) => state.isGroup,
    ...createMembers<Getters>('get', (key) => (state: State) => state[key]),
  },

  actions: {
    setIsGroup({ value }: Value<{ data: boolean }>): void {
      this.isGroup = value.data
    },
    async fetchBossIsGroup(payload: ApiActionPayload): Promise<boolean> {
      const { data } = await request<{ group_id?: string; tenant_id?: string }>(payload, {
        url: ApiEndpoints.BOSS_IS_GROUP,
        prefix: 'boss:',
        expects: 'record',
      })
      this.setIsGroup({ value: { data: data.group_id === data.tenant_id } })
      return this.isGroup
    },
    ...createMembers<Setters>(
      'set',
      (key) =>
        function (this: Record<string, unknown>, { value }: Value<ApiEnvelope<unknown>>) {
          this[key] = value.data
        },
    ),
    ...createMembers<Fetchers>(
      'fetch',
      (key) =>
        async function (this: Record<string, unknown>, payload: ApiActionPayload) {
          const data = WITHOUT_QUERY.includes(key) ? undefined : payload.data
          const url = ApiEndpoints[STATISTICS[key][1]]
          const reply = await request({ ...payload, data }, { url, prefix: 'boss:', timeout: STATISTICS_TIMEOUT_MS })
          // If the service has no data, store an empty list, even where the type is a record.
          return (this[key] = reply.data ?? [])
        },
    ),
  },
})

function createMembers<M>(prefix: 'get' | 'set' | 'fetch', createMember: (key: StateKey) => unknown): M {
  const rows = Object.entries(STATISTICS) as [StateKey, readonly [string, string, string?]][]
  return Object.fromEntries(
    rows.map(([key, [name, , fetchName = name]]) => [
      prefix + (prefix === 'fetch' ? fetchName : name),
      createMember(key),
    ]),
  ) as M
}

/** Returns a company's name, or its id if the company isn't in the group's list. */
export function tenantName(id: string, tenants: readonly GroupTenant[]): string {
  return tenants.find(({ tenant_id }) => tenant_id === id)?.tenant_name ?? id
}

/**
 * Joins the companies' ids in the format that the boss service expects. Leaves out ids with unusual characters, because
 * the service inserts the quoted ids into its own queries.
 */
export function joinTenantIds(tenants: readonly GroupTenant[], form: 'bare' | 'quoted'): string {
  const ids = tenants.map(({ tenant_id }) => String(tenant_id)).filter((id) => /^[\w-]+$/.test(id))
  return ids.map((id) => (form === 'quoted' ? `'${id}'` : id)).join(',')
}
