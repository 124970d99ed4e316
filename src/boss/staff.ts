import { seriesDrawing } from '@/common/charts/drawings'
import { byDate, months } from '@/common/charts/periods'
import type { DatedValue } from '@/store/records/boss'
import { bossChart } from './ask'

export { default as CompLastHrs } from './CompLastHrs.vue'

export const CompHrCount = bossChart('fetchBossHrCount', {
  draw: (counts) => {
    const [staff, month] = [staffByMonth(counts), new Date().getMonth()]
    const tell = (count?: number) => `${count}个`
    return {
      ...seriesDrawing({ labels: months, legend: [], series: [{ name: '今年', data: staff, tell }] }),
      // The line runs on to December.
      words: [`${months[month]}`, `今年:${tell(staff[month])}`],
    }
  },
})

/** Nobody counts each month: until the next count, people are as many as before. */
export function staffByMonth(counts: readonly DatedValue[]): number[] {
  let last = 0
  return byDate(counts, 'lastYear').map((count) => (last = count || last))
}
