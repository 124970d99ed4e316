import { pieDrawing, seriesDrawing, type Drawing } from '@/common/charts/drawings'
import { byPosition, periodTabs } from '@/common/charts/periods'
import type { BossStatistics } from '@/store/records/boss'
import { formatNum, keepFourDecimal } from '@/util/values'
import { bossChart } from './bossChart'

export const CompContractQty = bossChart('fetchBossContractQty', { draw: compareYears('个') })
export const CompContractAmount = bossChart('fetchBossContractAmount', { draw: compareYears('万元') })
export const CompContractNumber = bossChart('fetchBossContractNumber', { draw: compareYears('万方') })
export const CompContractNeedProvide = bossChart('fetchBossContractNeedProvide', { draw: compareYears('万方') })
export const CompContractAvgDistance = bossChart('fetchBossContractAvgDistance', { draw: compareYears('公里') })

export const CompContractTypeProportion = bossChart('fetchBossContractTypeProportion', {
  height: 256,
  bare: true,
  draw: (slices) =>
    pieDrawing({
      name: '合同分类',
      slices,
      center: ['50%', '60%'],
      formatValue: ({ name, value, share }) => `${name}: ${formatNum(value)} (${share}%)`,
    }),
})

export const CompContractOverProportion = bossChart('fetchBossContractOverProportion', {
  controls: [periodTabs('thisYear', 'lastYear', 'thisMonth')],
  height: 256,
  bare: true,
  draw: (slices) =>
    pieDrawing({
      name: '合同类型',
      slices,
      formatValue: ({ name, value, share }) => `${name}: ${formatNum(value)}个 (${share}%)`,
    }),
})

/** Compares this year with the last one, month by month. */
export function compareYears(unit: string): (response: BossStatistics['contractQty']) => Drawing {
  const formatValue = (value: number) => keepFourDecimal(value) + unit
  return ({ thisYear, lastYear }) =>
    seriesDrawing({
      period: 'thisYear',
      series: [
        { name: '今年', data: byPosition(thisYear), formatValue },
        { name: '去年', data: byPosition(lastYear), formatValue, isPreviousYear: true },
      ],
    })
}
