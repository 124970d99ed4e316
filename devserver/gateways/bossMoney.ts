import type { Route } from '../route'
import { DAY } from '../world/clock'
import { materials } from '../world/seed/materials'
import { bossFigures, sway, tidy, type Asked } from './bossFigures'
import { SALE } from './bossOutput'

/** Share of the sales that customers pay at once. */
export const PAID_AT_ONCE = 0.7
/** What suppliers of each material earn per cubic metre of concrete, in ten thousands of yuan. */
export const COSTS: Readonly<Record<string, number>> = {
  1: 0.013,
  2: 0.003,
  3: 0.002,
  4: 0.009,
  5: 0.0075,
  6: 0.0015,
}
export const MATERIALS = Object.values(COSTS).reduce((sum, cost) => sum + cost, 0)
/** Official prices in yuan by material; 7 is mortar and 8 is concrete. */
const PRICES: Readonly<Record<string, number>> = { 1: 430, 2: 290, 3: 180, 4: 115, 5: 140, 6: 2600, 7: 390, 8: 480 }

const suppliers = [...new Set(materials.map(({ supplier }) => supplier))]
/** Areas with official price lists. Some materials are missing in some of them. */
const areas = ['杭州', '绍兴', '诸暨']

/** Purchases, sales, income and debts of a company, and the number of its people. */
export const bossMoney: Route[] = bossFigures({
  BOSS_SUPPLIERS: () => suppliers,
  BOSS_PURCHASE_COUNT: (asked) => {
    const cost = (COSTS[asked.text('materialType')] ?? 0) * partOfOne(asked, suppliers)
    return { payable: asked.values('payable', cost), actually: asked.values('paid', cost * 0.85) }
  },
  // The plant makes its admixture itself.
  BOSS_SUPPLIER_PROPORTION: (asked) =>
    asked.text('materialType') === '6' ? [] : asked.shares(suppliers, asked.total('tons', 0.28)),
  BOSS_PURCHASE_PRICE_TREND: (asked) => ({
    purchasePrice: pricesOf(asked, 'bought'),
    infoPrice: pricesOf(asked, 'official'),
    salePrice: pricesOf(asked, 'sold', '8'),
  }),

  BOSS_AREA_INFO: (asked) => areas.slice(Number(asked.text('materialType')) % areas.length),
  BOSS_PRICE_INFO: (asked) => pricesOf(asked, 'official').map((value) => ({ value })),
  BOSS_PRICE_AREA: () => areas,
  BOSS_PRICE_COMPARED: (asked) => ({
    infoPrice: pricesOf(asked, 'official', '8'),
    salePrice: pricesOf(asked, 'sold', '8'),
  }),

  BOSS_INCOME_LIST: (asked) => {
    const income = incomeOf(asked, 'thisMonth')
    return {
      incomeAmount: yuan(income),
      notOverdueAmount: yuan(income * 0.7),
      overdueAmount: yuan(income * 0.3),
      planIncomeAmount: yuan(asked.total('sale', SALE * 0.85, 'thisMonth')),
    }
  },
  BOSS_INCOME_SOURCE: customers,
  BOSS_INCOME_AMOUNT: (asked) => {
    const sale = SALE * partOfOne(asked, customers(asked))
    return { payable: asked.values('sale', sale), actually: asked.values('income', sale * PAID_AT_ONCE) }
  },
  BOSS_INCOME_ANALYSIS: (asked) => {
    const part = (share: number) => asked.values('income', SALE * PAID_AT_ONCE * share)
    return { all: part(1), cash: part(0.6), acceptance: part(0.28), commercial: part(0.12) }
  },
  BOSS_ARREARS_CUSTOMERS: (asked) => {
    const owed = asked.total('sale', SALE, 'thisYear') - incomeOf(asked, 'thisYear')
    return asked.shares(customers(asked), owed).sort(rising)
  },
  BOSS_CREDIT_CUSTOMERS: (asked) =>
    customers(asked)
      .map((name) => ({ name, value: Math.round(sway(name) * 60) }))
      .sort(rising),
  BOSS_RISKS_DISPUTE: (asked) => {
    const parties = customers(asked).slice(0, asked.text('timeLimit') === 'thisMonth' ? 1 : 4)
    return parties.map((name, at) => ({ name, count: at + 1, account: tidy(sway(name) * (at + 2)) }))
  },
  BOSS_RISK_ENTERPRISES: customers,
  BOSS_RISKS: risksOf,

  BOSS_LAST_FINANCE_TOTAL: (asked) => ({
    account_receivable: yuan(asked.total('sale', SALE, 'thisYear')),
    account_payable: yuan(asked.total('payable', MATERIALS, 'thisYear')),
    account_received: yuan(incomeOf(asked, 'thisYear')),
    account_paid: yuan(asked.total('paid', MATERIALS * 0.85, 'thisYear')),
    account_balance: yuan(asked.total('balance', 0.002, 'thisYear')),
  }),
  BOSS_FINANCE_TOTAL_INFO: (asked) => {
    const [payable, paid] = [asked.values('payable', MATERIALS), asked.values('paid', MATERIALS * 0.85)]
    const received = asked.values('income', SALE * PAID_AT_ONCE)
    return asked.course('sale', SALE).map(({ date, value: receivable }, at) => {
      return { date, receivable, payable: payable[at], received: received[at], paid: paid[at] }
    })
  },
  BOSS_GROSS_PROFIT: (asked) => ({
    dataPurchase: asked.course('payable', MATERIALS),
    dataSale: asked.course('sale', SALE),
  }),
  BOSS_ALL_PROPORTION: (asked) =>
    costsOf(asked, { 原材料成本: MATERIALS, 运输成本: 0.0045, 人工成本: 0.002, 设备折旧: 0.001 }),
  BOSS_FINANCE_PROPORTION: (asked) => costsOf(asked, { 电费: 0.0004, 油费: 0.0011, 维修费: 0.0003, 办公费: 0.0001 }),
  BOSS_EXPENSES_COUNT: (asked) =>
    ['差旅费', '招待费', '办公费'].map((type) => ({ type, value: asked.course(type, 0.0002) })),

  BOSS_LAST_HRS: (asked) => ({
    total_count: staffOf(asked),
    tobe_employed: 3,
    tobe_regular: 5,
    tobe_leave: 1,
    expire: 4,
    actual_investment: staffOf(asked) - 2,
  }),
  BOSS_HR_COUNT: (asked) => {
    const months = asked.course('staff', 0, 'thisYear').map(({ date }) => date)
    return months.map((date, at) => ({ date, value: staffOf(asked) - Math.floor((months.length - 1 - at) / 2) }))
  },
})

/** What customers have paid, in ten thousands of yuan. */
export function incomeOf({ total }: Asked, timeLimit: string): number {
  return total('income', SALE * PAID_AT_ONCE, timeLimit)
}

function customers({ world, tid }: Asked): string[] {
  return world.customers.rows.filter((customer) => customer.tid === tid).map(({ name }) => name)
}

function staffOf({ world, tid }: Asked): number {
  return world.users.rows.filter(({ tids }) => tids.includes(tid)).length
}

/** Share of the supplier or customer that was asked for; 1 when none is named. */
function partOfOne(asked: Asked, names: readonly string[]): number {
  const name = asked.text('supplier')
  return name ? sway(name) / names.length : 1
}

function costsOf(asked: Asked, rates: Record<string, number>): object[] {
  return Object.entries(rates).map(([name, rate]) => ({ name, value: asked.total(name, rate) }))
}

/** Monthly prices in yuan; this year's unless the question has a time limit. */
function pricesOf(asked: Asked, kind: string, material = asked.text('materialType')): number[] {
  const months = asked.course('', 0, asked.text('timeLimit') || 'thisYear')
  const price = (PRICES[material] ?? 0) * (0.6 + 0.4 * sway(kind + asked.text('area')))
  return months.map(({ date }) => Math.round(price * (0.8 + 0.2 * sway(material + date))))
}

/** Lawsuits and penalties of the customers, as courts and authorities publish them. */
function risksOf(asked: Asked): object[] {
  const [riskType, chosen] = [asked.text('riskType'), asked.text('enterpriseName')]
  const now = asked.world.clock.now().getTime()
  return customers(asked).flatMap((name, at) => {
    const known = riskType === '4' || (chosen && chosen !== name) ? 0 : (at * 3 + Number(riskType)) % 8
    return Array.from({ length: known }, (_, count) => ({
      sid: `risk${riskType}-${at}-${count}`,
      date: new Date(now - (count * 23 + at * 5 + 3) * DAY).toISOString(),
      reason: riskType === '5' ? '未按规定办理施工许可' : '买卖合同纠纷',
      plaintiff: count % 2 ? name : suppliers[at % suppliers.length],
      defendant: count % 2 ? suppliers[at % suppliers.length] : name,
      announcement_type: '起诉状副本及开庭传票',
      deciding_organ: '越州市建设局',
      enterprise_name: name,
      stock_right: `${(count + 1) * 500}万元`,
      pawnee: '越州农商银行',
      pledgor: name,
    }))
  })
}

function rising(one: { value: number }, other: { value: number }): number {
  return one.value - other.value
}

/** Converts from ten thousands of yuan, the unit of most figures. */
function yuan(tenThousands: number): number {
  return Math.round(tenThousands * 1_000_000) / 100
}
