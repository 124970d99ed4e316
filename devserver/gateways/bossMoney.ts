import type { Route } from '../route'
import { DAY_MS } from '../world/clock'
import { materials } from '../world/seed/materials'
import { createAnalysisRoutes, getStableFactor, roundAmount, type Analysis } from './bossAnalysis'
import { PRICE_PER_CUBIC_METRE } from './bossProduction'

/** Share of the sales that customers pay at once. */
export const PAID_AT_ONCE = 0.7
/**
 * Cost of each material per cubic metre of concrete, in units of 10,000 yuan. The keys are values of `materialType`: 1
 * is cement, 2 slag, 3 fly ash, 4 stones, 5 sand and 6 admixture.
 */
export const MATERIAL_COSTS: Readonly<Record<string, number>> = {
  1: 0.013,
  2: 0.003,
  3: 0.002,
  4: 0.009,
  5: 0.0075,
  6: 0.0015,
}
export const TOTAL_MATERIAL_COST = Object.values(MATERIAL_COSTS).reduce((sum, cost) => sum + cost, 0)
/** Approximate prices in yuan by material; 7 is mortar and 8 is concrete. */
const PRICES: Readonly<Record<string, number>> = { 1: 430, 2: 290, 3: 180, 4: 115, 5: 140, 6: 2600, 7: 390, 8: 480 }

const suppliers = [...new Set(materials.map(({ supplier }) => supplier))]
/** Areas with official price lists. Some of the lists lack some materials. */
const areas = ['杭州', '绍兴', '诸暨']

/** Purchases, sales, income and debts of a company, and the number of its people. */
export const bossMoney: Route[] = createAnalysisRoutes({
  BOSS_SUPPLIERS: () => suppliers,
  BOSS_PURCHASE_COUNT: (analysis) => {
    const cost = (MATERIAL_COSTS[analysis.getParam('materialType')] ?? 0) * getSelectedShare(analysis, suppliers)
    return { payable: analysis.values('payable', cost), actually: analysis.values('paid', cost * 0.85) }
  },
  // The plant makes its admixture itself.
  BOSS_SUPPLIER_PROPORTION: (analysis) =>
    analysis.getParam('materialType') === '6' ? [] : analysis.shares(suppliers, analysis.total('tons', 0.28)),
  BOSS_PURCHASE_PRICE_TREND: (analysis) => ({
    purchasePrice: pricesOf(analysis, 'bought'),
    infoPrice: pricesOf(analysis, 'official'),
    salePrice: pricesOf(analysis, 'sold', '8'),
  }),

  BOSS_AREA_INFO: (analysis) => areas.slice(Number(analysis.getParam('materialType')) % areas.length),
  BOSS_PRICE_INFO: (analysis) => pricesOf(analysis, 'official').map((value) => ({ value })),
  BOSS_PRICE_AREA: () => areas,
  BOSS_PRICE_COMPARED: (analysis) => ({
    infoPrice: pricesOf(analysis, 'official', '8'),
    salePrice: pricesOf(analysis, 'sold', '8'),
  }),

  BOSS_INCOME_LIST: (analysis) => {
    const income = incomeOf(analysis, 'thisMonth')
    return {
      incomeAmount: toYuan(income),
      notOverdueAmount: toYuan(income * 0.7),
      overdueAmount: toYuan(income * 0.3),
      planIncomeAmount: toYuan(analysis.total('sale', PRICE_PER_CUBIC_METRE * 0.85, 'thisMonth')),
    }
  },
  BOSS_INCOME_SOURCE: getCustomerNames,
  BOSS_INCOME_AMOUNT: (analysis) => {
    const sale = PRICE_PER_CUBIC_METRE * getSelectedShare(analysis, getCustomerNames(analysis))
    return { payable: analysis.values('sale', sale), actually: analysis.values('income', sale * PAID_AT_ONCE) }
  },
  BOSS_INCOME_ANALYSIS: (analysis) => {
    const getPart = (share: number) => analysis.values('income', PRICE_PER_CUBIC_METRE * PAID_AT_ONCE * share)
    return { all: getPart(1), cash: getPart(0.6), acceptance: getPart(0.28), commercial: getPart(0.12) }
  },
  BOSS_ARREARS_CUSTOMERS: (analysis) => {
    const owed = analysis.total('sale', PRICE_PER_CUBIC_METRE, 'thisYear') - incomeOf(analysis, 'thisYear')
    return analysis.shares(getCustomerNames(analysis), owed).sort(byValue)
  },
  BOSS_CREDIT_CUSTOMERS: (analysis) =>
    getCustomerNames(analysis)
      .map((name) => ({ name, value: Math.round(getStableFactor(name) * 60) }))
      .sort(byValue),
  BOSS_RISKS_DISPUTE: (analysis) => {
    const parties = getCustomerNames(analysis).slice(0, analysis.getParam('timeLimit') === 'thisMonth' ? 1 : 4)
    return parties.map((name, index) => ({
      name,
      count: index + 1,
      account: roundAmount(getStableFactor(name) * (index + 2)),
    }))
  },
  BOSS_RISK_ENTERPRISES: getCustomerNames,
  BOSS_RISKS: risksOf,

  BOSS_LAST_FINANCE_TOTAL: (analysis) => ({
    account_receivable: toYuan(analysis.total('sale', PRICE_PER_CUBIC_METRE, 'thisYear')),
    account_payable: toYuan(analysis.total('payable', TOTAL_MATERIAL_COST, 'thisYear')),
    account_received: toYuan(incomeOf(analysis, 'thisYear')),
    account_paid: toYuan(analysis.total('paid', TOTAL_MATERIAL_COST * 0.85, 'thisYear')),
    account_balance: toYuan(analysis.total('balance', 0.002, 'thisYear')),
  }),
  BOSS_FINANCE_TOTAL_INFO: (analysis) => {
    const [payable, paid] = [
      analysis.values('payable', TOTAL_MATERIAL_COST),
      analysis.values('paid', TOTAL_MATERIAL_COST * 0.85),
    ]
    const received = analysis.values('income', PRICE_PER_CUBIC_METRE * PAID_AT_ONCE)
    return analysis.series('sale', PRICE_PER_CUBIC_METRE).map(({ date, value: receivable }, index) => {
      return { date, receivable, payable: payable[index], received: received[index], paid: paid[index] }
    })
  },
  BOSS_GROSS_PROFIT: (analysis) => ({
    dataPurchase: analysis.series('payable', TOTAL_MATERIAL_COST),
    dataSale: analysis.series('sale', PRICE_PER_CUBIC_METRE),
  }),
  BOSS_ALL_PROPORTION: (analysis) =>
    costsOf(analysis, { 原材料成本: TOTAL_MATERIAL_COST, 运输成本: 0.0045, 人工成本: 0.002, 设备折旧: 0.001 }),
  BOSS_FINANCE_PROPORTION: (analysis) =>
    costsOf(analysis, { 电费: 0.0004, 油费: 0.0011, 维修费: 0.0003, 办公费: 0.0001 }),
  BOSS_EXPENSES_COUNT: (analysis) =>
    ['差旅费', '招待费', '办公费'].map((type) => ({ type, value: analysis.series(type, 0.0002) })),

  BOSS_LAST_HRS: (analysis) => ({
    total_count: getStaffCount(analysis),
    tobe_employed: 3,
    tobe_regular: 5,
    tobe_leave: 1,
    expire: 4,
    actual_investment: getStaffCount(analysis) - 2,
  }),
  BOSS_HR_COUNT: (analysis) => {
    const months = analysis.series('staff', 0, 'thisYear').map(({ date }) => date)
    return months.map((date, index) => ({
      date,
      value: getStaffCount(analysis) - Math.floor((months.length - 1 - index) / 2),
    }))
  },
})

/** Returns the payments of customers, in units of 10,000 yuan. */
export function incomeOf({ total }: Analysis, timeLimit: string): number {
  return total('income', PRICE_PER_CUBIC_METRE * PAID_AT_ONCE, timeLimit)
}

function getCustomerNames({ world, tid }: Analysis): string[] {
  return world.customers.rows.filter((customer) => customer.tid === tid).map(({ name }) => name)
}

function getStaffCount({ world, tid }: Analysis): number {
  return world.users.rows.filter(({ tids }) => tids.includes(tid)).length
}

/** Returns the share of the requested supplier or customer, or 1 if none is given. The app sends both as `supplier`. */
function getSelectedShare(analysis: Analysis, names: readonly string[]): number {
  const name = analysis.getParam('supplier')
  return name ? getStableFactor(name) / names.length : 1
}

function costsOf(analysis: Analysis, rates: Record<string, number>): object[] {
  return Object.entries(rates).map(([name, rate]) => ({ name, value: analysis.total(name, rate) }))
}

/** Returns monthly prices in yuan, for this year unless the request has a `timeLimit`. */
function pricesOf(analysis: Analysis, kind: string, material = analysis.getParam('materialType')): number[] {
  const months = analysis.series('', 0, analysis.getParam('timeLimit') || 'thisYear')
  const price = (PRICES[material] ?? 0) * (0.6 + 0.4 * getStableFactor(kind + analysis.getParam('area')))
  return months.map(({ date }) => Math.round(price * (0.8 + 0.2 * getStableFactor(material + date))))
}

/**
 * Returns the lawsuits, penalties and pledges of the customers, as courts and authorities publish them. Type 4, filed
 * lawsuits, has no records. Type 5 contains the penalties.
 */
function risksOf(analysis: Analysis): object[] {
  const [riskType, requestedCustomer] = [analysis.getParam('riskType'), analysis.getParam('enterpriseName')]
  const now = analysis.world.clock.now().getTime()
  return getCustomerNames(analysis).flatMap((name, index) => {
    const riskCount =
      riskType === '4' || (requestedCustomer && requestedCustomer !== name) ? 0 : (index * 3 + Number(riskType)) % 8
    return Array.from({ length: riskCount }, (_, risk) => ({
      sid: `risk${riskType}-${index}-${risk}`,
      date: new Date(now - (risk * 23 + index * 5 + 3) * DAY_MS).toISOString(),
      reason: riskType === '5' ? '未按规定办理施工许可' : '买卖合同纠纷',
      plaintiff: risk % 2 ? name : suppliers[index % suppliers.length],
      defendant: risk % 2 ? suppliers[index % suppliers.length] : name,
      announcement_type: '起诉状副本及开庭传票',
      deciding_organ: '越州市建设局',
      enterprise_name: name,
      stock_right: `${(risk + 1) * 500}万元`,
      pawnee: '越州农商银行',
      pledgor: name,
    }))
  })
}

/** Sorts the smallest value first, because the app draws rankings from the bottom up. */
function byValue(one: { value: number }, other: { value: number }): number {
  return one.value - other.value
}

/** Converts units of 10,000 yuan, which most values have, to yuan. */
function toYuan(tenThousands: number): number {
  return Math.round(tenThousands * 1_000_000) / 100
}
