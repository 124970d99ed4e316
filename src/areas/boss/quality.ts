import type { Query } from '@/common/charts/analysis'
import { seriesDrawing, type Drawing } from '@/common/charts/drawings'
import { byDate, dayOrMonth, periodTabs } from '@/common/charts/periods'
import type { BossStatistics, DatedValue } from '@/store/records/boss'
import { keepFourDecimal, keepOneDecimal, keepTwoDecimal, lastOf } from '@/util/values'
import { bossChart, bossRequest } from './bossChart'
import { materialTabs } from './materials'
import { distributionOf } from './strengths'

const fetchStrengthOptions = async (query: Query, signal: AbortSignal) =>
  (await bossRequest('fetchExpectedStrength')(query, signal)).map(keepFourDecimal)

export const CompStrengthNormalDistribution = bossChart('fetchBossStrengthNormalDistribution', {
  controls: [
    {
      key: 'expectedStrength',
      label: '标准要求',
      placeholder: '要求强度',
      names: fetchStrengthOptions,
      optional: true,
    },
  ],
  draw: (tests, { expectedStrength }) => strengthDrawing(tests, Number(expectedStrength)),
})

export function strengthDrawing(tests: BossStatistics['strengthNormalDistribution'], required: number): Drawing {
  const { strengths, counts, deviation, passRate } = distributionOf(tests, required)
  return {
    ...seriesDrawing({
      labels: strengths.map(String),
      legend: [],
      series: [{ name: '分布数量', type: 'bar', data: counts, formatValue: String }],
      tip: (strength, values) => [`试块强度${strength}`, ...values.map(({ name, text }) => `${name}:${text}`)],
    }),
    summary: [`标准差:${keepTwoDecimal(deviation)}`, `合格率:${passRate}%`],
    notice: tests.length ? undefined : '暂无数据',
  }
}

const formatPercent = (rate: number) => `${rate}%`
const percentAxis = { unit: '%', range: [0, 100] } as const

export const CompStrengthPassRate = bossChart('fetchBossStrengthPassRate', {
  draw: ({ thisYear, lastYear }) =>
    seriesDrawing({
      period: 'thisYear',
      axes: [percentAxis],
      series: [
        { name: '今年', data: passRates(thisYear, 'thisYear'), formatValue: formatPercent },
        { name: '去年', data: passRates(lastYear, 'lastYear'), formatValue: formatPercent },
      ],
    }),
})

export const CompMaterialPassRate = bossChart('fetchBossMaterialPassRate', {
  controls: [
    { key: 'supplier', label: '供应商', names: bossRequest('fetchMaterialQualitySuppliers'), all: true },
    periodTabs('thisYear', 'lastYear', 'tenDays'),
    materialTabs,
  ],
  draw: (rates, { timeLimit }) =>
    seriesDrawing({
      period: timeLimit,
      legend: [],
      axes: [percentAxis],
      series: [{ name: '合格率', data: passRates(rates, timeLimit), formatValue: formatPercent }],
    }),
})

export const CompQualityAccident = bossChart('fetchBossQualityAccident', {
  controls: [periodTabs('thisYear', 'lastYear', 'thisMonth')],
  height: 250,
  draw: (accidents) =>
    seriesDrawing({
      labels: accidents.map(({ name }) => name),
      horizontal: true,
      series: [
        { name: '事故数', type: 'bar', data: accidents.map(({ count }) => count), formatValue: String },
        {
          name: '事故费用',
          type: 'bar',
          data: accidents.map(({ account }) => account),
          formatValue: (cost) => `${cost}万元`,
        },
      ],
    }),
})

/** Converts fractions to percentages. This year's line ends with the last month that has results. */
export function passRates(rates: readonly DatedValue[] = [], period = ''): number[] {
  const last = lastOf(rates)
  const percents = rates.map(({ date, value = 0 }) => ({ date, value: keepOneDecimal(Number(value) * 100) }))
  return last ? byDate(percents, period, period === 'thisYear' ? dayOrMonth(last.date) : undefined) : []
}
