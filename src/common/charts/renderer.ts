import {
  BarChart,
  LineChart,
  PieChart,
  type BarSeriesOption,
  type LineSeriesOption,
  type PieSeriesOption,
} from 'echarts/charts'
import {
  GridComponent,
  TooltipComponent,
  type DataZoomComponentOption,
  type GridComponentOption,
  type TooltipComponentOption,
} from 'echarts/components'
import { init, use, type ComposeOption, type EChartsType } from 'echarts/core'
import { LabelLayout } from 'echarts/features'
import { CanvasRenderer } from 'echarts/renderers'
import { chartTheme } from './theme'

export type ChartSeries = BarSeriesOption | LineSeriesOption | PieSeriesOption
export type ChartOption = ComposeOption<
  ChartSeries | DataZoomComponentOption | GridComponentOption | TooltipComponentOption
> & {
  series: ChartSeries[]
}
export type Chart = EChartsType

/** Registers only the parts that most charts use. A chart that needs another one, such as data zoom, registers it. */
use([BarChart, LineChart, PieChart, GridComponent, TooltipComponent, LabelLayout, CanvasRenderer])

/** Phones cannot draw on a larger canvas. */
const MAX_CANVAS_PIXELS = 12_000_000

/** Creates a chart. A very large one gets a lower resolution. */
export function createChart(area: HTMLElement): Chart {
  const maxPixelRatio = Math.sqrt(MAX_CANVAS_PIXELS / (area.clientWidth * area.clientHeight || 1))
  return init(area, chartTheme(getComputedStyle(area)), { devicePixelRatio: Math.min(devicePixelRatio, maxPixelRatio) })
}
