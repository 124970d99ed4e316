import { DataZoomComponent } from 'echarts/components'
import { use } from 'echarts/core'
import { defineChart } from '@/common/charts/analysis'
import { pieDrawing, seriesDrawing } from '@/common/charts/drawings'

/** Charts with made-up data. The analysis page shows them if the kind of analysis is missing or unknown. */

use([DataZoomComponent])

const MONTHS = ['一月', '二月', '三月', '四月', '五月', '六月', '七月', '八月', '九月', '十月', '十一月', '十二月']
const loadNothing = () => Promise.resolve()

export const Com1 = defineChart({
  load: loadNothing,
  height: 300,
  draw: () => {
    const { option, legend } = seriesDrawing({
      labels: MONTHS,
      series: [
        { name: '本月', type: 'bar', data: [5, 20, 36], formatValue: String },
        { name: '本年', type: 'bar', data: [5, 20, 36, 10, 10, 20, 50, 20, 36, 10, 10, 20], formatValue: String },
      ],
    })
    const zooms = (['slider', 'inside'] as const).flatMap((type) => [
      { type, xAxisIndex: 0, start: 0, end: 100 },
      { type, yAxisIndex: 0, start: 0, end: 80 },
    ])
    return { legend, option: { ...option, grid: { top: 12, left: 60, right: 50, bottom: 70 }, dataZoom: zooms } }
  },
})

export const Com2 = defineChart({
  load: loadNothing,
  height: 300,
  bare: true,
  draw: () =>
    pieDrawing({
      name: '成本来源',
      slices: [
        { name: '设备维修', value: 335 },
        { name: '设备电耗', value: 310 },
        { name: '车辆油耗', value: 234 },
        { name: '原材损耗', value: 135 },
      ],
      formatValue: ({ name, value, share }) => `${name}: ${value} (${share}%)`,
    }),
})
