import { h, type FunctionalComponent } from 'vue'
import { seriesDrawing } from '@/common/charts/drawings'
import { byPosition } from '@/common/charts/periods'
import { keepFiveDecimal } from '@/util/values'
import { bossChart, bossRequest } from './bossChart'
import ConsumptionPanel from './ConsumptionPanel.vue'
import { materialTabs } from './materials'
import { compareYears } from './sales'

export { default as CompProduceDaily } from './CompProduceDaily.vue'

const formatVolume = (volume: number) => `${keepFiveDecimal(volume)}万方`

export const CompProduceAnnual = bossChart('fetchBossProduceAnnual', {
  caption: '按年:',
  draw: ({ total, pump, totalLast }) =>
    seriesDrawing({
      period: 'thisYear',
      legend: ['今年', '去年', '泵送'],
      series: [
        { name: '今年', type: 'bar', data: byPosition(total), formatValue: formatVolume },
        { name: '泵送', type: 'bar', data: byPosition(pump), formatValue: formatVolume },
        { name: '去年', data: byPosition(totalLast), formatValue: formatVolume, isPreviousYear: true },
      ],
    }),
})

const trend = bossChart('fetchBossConsumeTrend', {
  caption: '按年:',
  controls: [materialTabs],
  draw: compareYears('万吨'),
})

export const CompConsumeTrend: FunctionalComponent<{ title?: string }> = ({ title }) =>
  h(ConsumptionPanel, { today: bossRequest('fetchBossConsumeToday'), trend, title })
