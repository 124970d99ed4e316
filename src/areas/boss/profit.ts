import { pieDrawing, seriesDrawing, type Drawing } from '@/common/charts/drawings'
import { byDate, periodTabs } from '@/common/charts/periods'
import type { BossStatistics, DatedValue, NamedValue } from '@/store/records/boss'
import { formatNum, keepFourDecimal, keepOneDecimal } from '@/util/values'
import { bossChart } from './bossChart'

export { default as CompFinanceTotal } from './CompFinanceTotal.vue'

const PERIODS = periodTabs('thisYear', 'lastYear', 'tenDays')

export const CompGrossProfit = bossChart('fetchBossGrossProfit', {
  controls: [PERIODS],
  draw: (response, { timeLimit }) => profitDrawing(response, timeLimit),
})

const COSTS = { controls: [periodTabs('thisYear', 'lastYear', 'thisMonth')], height: 256, bare: true }
export const CompAllProportion = bossChart('fetchBossAllProportion', { ...COSTS, draw: costDrawing })
export const CompFinanceProportion = bossChart('fetchBossFinanceProportion', { ...COSTS, draw: costDrawing })

export const CompExpensesCount = bossChart('fetchBossExpensesCount', {
  controls: [PERIODS],
  draw: (expenses, { timeLimit }) =>
    seriesDrawing({
      period: timeLimit,
      series: expenses.map(({ type, value }) => ({
        name: type,
        data: byDate(value, timeLimit),
        formatValue: (amount) => `${keepFourDecimal(amount)}万元`,
      })),
    }),
})

/** Draws the profit after material costs, and its margin. Draws nothing if sales or purchases are missing. */
export function profitDrawing({ dataSale, dataPurchase }: BossStatistics['grossProfit'], period?: string): Drawing {
  const [sales = [], purchases = []] =
    dataSale && dataPurchase ? [dataSale, dataPurchase].map((values) => byDate(values.map(roundValue), period)) : []
  const profits = sales.map((sale, index) => keepOneDecimal(sale - (purchases[index] ?? 0)))
  const margins = profits.map((profit, index) => marginOf(profit, sales[index] ?? 0, period))
  return seriesDrawing({
    period,
    referenceSeries: 1,
    axes: [{ name: '毛利' }, { name: '毛利率', unit: '%' }],
    series: [
      { name: '毛利率', data: margins, axis: 1, formatValue: (margin) => `${margin}%` },
      { name: '毛利', data: profits, type: 'bar', formatValue: (profit) => `${profit}万元` },
    ],
  })
}

/** Returns the margin in percent. Negative margins are shown only for days. For months, they are 0. */
function marginOf(profit: number, sale: number, period?: string): number {
  return sale > 0 && (profit > 0 || period === 'tenDays') ? keepOneDecimal((profit / sale) * 100) : 0
}

function roundValue({ date, value }: DatedValue): DatedValue {
  return { date, value: keepOneDecimal(value || 0) }
}

function costDrawing(slices: readonly NamedValue[]): Drawing {
  return pieDrawing({
    name: '成本类型',
    slices,
    formatValue: ({ name, value, share }) => `${name} : ${formatNum(keepFourDecimal(value))}万元(${share}%)`,
  })
}
