import { seriesDrawing } from '@/common/charts/drawings'
import { byDate, months } from '@/common/charts/periods'
import type { DatedValue } from '@/store/records/boss'
import { bossChart } from './bossChart'

export { default as CompLastHrs } from './CompLastHrs.vue'

export const CompHrCount = bossChart('fetchBossHrCount', {
  draw: (counts) => {
    const [staff, month] = [staffByMonth(counts), new Date().getMonth()]
    const formatValue = (count?: number) => `${count}个`
    return {
      ...seriesDrawing({
        labels: months,
        legend: [],
        series: [{ name: '今年', data: staff, formatValue }],
      }),
      // The line continues to December, so its last value is not the current one.
      summary: [`${months[month]}`, `今年:${formatValue(staff[month])}`],
    }
  },
})

/** Returns the number of employees by month. Months without a count repeat the previous one. */
export function staffByMonth(counts: readonly DatedValue[]): number[] {
  let last = 0
  return byDate(counts, 'thisYear', months.length).map((count) => (last = count || last))
}
