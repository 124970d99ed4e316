import { seriesDrawing, type Drawing } from '@/common/charts/drawings'
import { byPosition, periodTabs } from '@/common/charts/periods'
import type { BossStatistics, NamedValue } from '@/store/records/boss'
import { keepOneDecimal } from '@/util/values'
import { bossChart, bossRequest } from './bossChart'

export { default as CompIncomeList } from './CompIncomeList.vue'

const PERIODS = periodTabs('thisYear', 'lastYear', 'tenDays')
const formatAmount = (amount: number) => `${amount}万元`
const formatRoundedAmount = (amount: number) => formatAmount(keepOneDecimal(amount))

/** Compares the amounts receivable from customers with the amounts received. */
export const CompIncomeAmount = bossChart('fetchBossIncomeAmount', {
  controls: [{ key: 'supplier', label: '付款方', names: bossRequest('fetchBossIncomeSource'), all: true }, PERIODS],
  draw: ({ payable, actually }, { timeLimit }) =>
    seriesDrawing({
      period: timeLimit,
      series: [
        { name: '销售额(应收)', data: byPosition(payable), formatValue: formatRoundedAmount },
        { name: '实收', data: byPosition(actually), formatValue: formatRoundedAmount },
      ],
    }),
})

const RANKING = { height: 240, bare: true }
export const CompArrearsCustomers = bossChart('fetchBossArrearsCustomers', {
  ...RANKING,
  draw: (customers) => rankingDrawing(customers, formatAmount),
})
export const CompCreditCustomers = bossChart('fetchBossCreditCustomers', {
  ...RANKING,
  draw: (customers) => rankingDrawing(customers, String),
})

/** Draws the payments by payment method. */
export const CompIncomeAnalysis = bossChart('fetchBossIncomeAnalysis', {
  lines: 2,
  controls: [PERIODS],
  draw: ({ all, cash, acceptance, commercial }, { timeLimit }) =>
    seriesDrawing({
      period: timeLimit,
      series: Object.entries({ 所有: all, 现金: cash, 承兑: acceptance, 商业承兑: commercial }).map(
        ([name, amounts]) => ({ name, data: byPosition(amounts), formatValue: formatAmount }),
      ),
    }),
})

export const CompRiskDispute = bossChart('fetchBossRiskDispute', {
  controls: [periodTabs('thisYear', 'lastYear', 'thisMonth')],
  height: 200,
  draw: disputeDrawing,
})

function rankingDrawing(customers: readonly NamedValue[], formatValue: (value: number) => string): Drawing {
  return seriesDrawing({
    labels: customers.map(({ name }) => name),
    horizontal: true,
    legend: [],
    series: [{ name: '信用度', data: customers.map(({ value }) => value), type: 'bar', formatValue }],
    tip: (customer, values) => values.map(({ text }) => `${customer}: ${text}`),
  })
}

function disputeDrawing(parties: BossStatistics['riskDispute']): Drawing {
  const series = [
    { name: '起诉数', data: parties.map(({ count }) => count), type: 'bar' as const, formatValue: String },
    { name: '起诉费用', data: parties.map(({ account }) => account), type: 'bar' as const, formatValue: formatAmount },
  ]
  const drawing = seriesDrawing({ labels: parties.map(({ name }) => name), horizontal: true, series })
  const sums = series.map(
    ({ name, data, formatValue }) =>
      `${name}:${formatValue(keepOneDecimal(data.reduce<number>((sum, value = 0) => sum + Number(value), 0)))}`,
  )
  return parties.length ? { ...drawing, summary: sums } : drawing
}
