import type { NamedValue } from '@/store/records/boss'
import type { ChartOption } from './renderer'
import { PALETTE } from './theme'
import { axisTooltip, sliceTooltip } from './tooltip'

export interface Drawing {
  option: ChartOption
  /** Names of the series that the user may hide, in their order. */
  legend?: readonly string[]
  /** The chart's message in words, shown above it. */
  words?: readonly string[]
  /** Replaces the chart. */
  notice?: string
  /** Least height of the plot in pixels, for charts with many rows. */
  height?: number
}

const NOTHING = '暂无数据'
/** Pixels that the names below standing bars share on a small phone. */
const NAMES_WIDTH = 230
/**
 * In pixels: height of a name beside lying bars, of each bar, and the most for all of them, since a canvas has a limit.
 */
const [NAME_HEIGHT, BAR_HEIGHT, MOST_HEIGHT] = [24, 14, 960]

export interface DrawnSeries {
  name: string
  /** One figure for each label; labels without one stay empty. */
  data: readonly (number | undefined)[]
  /** Writes a figure with its unit. */
  tell: (figure: number, label: string) => string
  type?: 'line' | 'bar'
  smooth?: boolean
  /** Number of its value axis, from 0. */
  axis?: number
  /** Colour for a bar that should stand out. */
  colour?: (figure: number) => string | undefined
}

export interface ValueAxis {
  name?: string
  unit?: '%'
  /** Ends of the axis; they follow the figures otherwise. */
  range?: readonly [number, number]
  /** Starts near the smallest figure, to show changes rather than sizes. */
  near?: boolean
}

export interface SeriesChart {
  labels: readonly string[]
  series: readonly DrawnSeries[]
  /** The names of all series by default; an empty list for a single series that needs no name. */
  legend?: readonly string[]
  /** The left axis, then the right one. */
  axes?: readonly [ValueAxis, ValueAxis?]
  /** Draws horizontal bars, with the first label at the bottom. */
  lying?: boolean
  /** The series are companies: the tooltip shows their colours, and no figure is written above the chart. */
  companies?: boolean
  /** The series whose newest figure is written above the chart, with the others of that time; the first by default. */
  lead?: number
  /** Lines of the tooltip; by default the label, then one line for each series. */
  tip?: (label: string, figures: readonly { name: string; text: string }[]) => string[]
}

/** Lines and bars over months, days or names. */
export function seriesDrawing(chart: SeriesChart): Drawing {
  const { labels, series, legend = series.map(({ name }) => name), axes = [{}] } = chart
  const { lying, companies, lead = 0, tip } = chart
  const colon = companies ? '：' : ':'
  const textOf = (name: string, figure: unknown, label: string) =>
    figure === undefined ? '' : (series.find((one) => one.name === name)?.tell(Number(figure), label) ?? '')
  const hasBars = series.some(({ type }) => type === 'bar')

  const categories = {
    type: 'category' as const,
    data: [...labels],
    boundaryGap: hasBars || Boolean(lying),
    axisLabel: lying
      ? { formatter: shortened }
      : companies && hasBars
        ? { interval: 0, width: NAMES_WIDTH / labels.length, overflow: 'truncate' as const }
        : { hideOverlap: true },
  }
  const values = axes.flatMap((axis) => axis ?? []).map(valueAxis)
  const newest = series[lead]?.data.reduce((last, figure, at) => (figure ? at : last), 0) ?? 0
  const current = labels[newest] ?? ''
  const atNewest = series.flatMap(({ name, data }) =>
    data[newest] === undefined ? [] : [name + colon + textOf(name, data[newest], current)],
  )
  const isEmpty = series.every(({ data }) => !data.length)
  /** A ranking writes each figure behind its bar. */
  const ranked = lying && series.length === 1 ? series[0] : undefined
  const figures = ranked?.data.map((figure, at) => textOf(ranked.name, figure, labels[at] ?? '')) ?? []

  return {
    legend,
    // Without a single name, the axes would be empty.
    notice: lying && isEmpty ? NOTHING : undefined,
    height: lying
      ? Math.min(labels.length * Math.max(NAME_HEIGHT, series.length * BAR_HEIGHT), MOST_HEIGHT)
      : undefined,
    words: isEmpty && !lying ? [NOTHING] : lying || companies ? [] : [current, ...atNewest],
    option: {
      grid: {
        top: axes.some((axis) => axis?.name) ? 30 : 12,
        left: lying ? 112 : 60,
        right: axes.length > 1 ? 50 : 20 + 8 * Math.max(0, ...figures.map(({ length }) => length)),
        bottom: 24,
      },
      tooltip: axisTooltip(
        (points) => {
          const label = points[0]?.label ?? ''
          const figures = points.map(({ series: name, value, color }) => {
            return { name, text: textOf(name, value, label), color }
          })
          if (tip) return tip(label, figures)
          const lines = figures.map(({ name, text, color }) => ({ mark: color, text: name + colon + text }))
          return [label, ...(companies ? lines : lines.map(({ text }) => text))]
        },
        hasBars ? 'shadow' : 'line',
      ),
      xAxis: lying ? values : categories,
      yAxis: lying ? categories : values,
      series: series.map(({ name, data, type = 'line', smooth, axis = 0, colour }) => ({
        name,
        data: colour ? data.map((value) => ({ value, itemStyle: { color: colour(value ?? 0) } })) : [...data],
        ...(type === 'bar' ? { type, barMaxWidth: 28 } : { type, smooth }),
        ...(ranked && {
          label: { show: true, position: 'right', formatter: ({ dataIndex }) => figures[dataIndex] ?? '' },
        }),
        ...(lying ? {} : { yAxisIndex: axis }),
      })),
    },
  }
}

function valueAxis({ name, unit, range, near }: ValueAxis) {
  return {
    type: 'value' as const,
    name,
    splitNumber: 3,
    scale: near,
    ...(range && { min: range[0], max: range[1], interval: (range[1] - range[0]) / 5 }),
    ...(unit && { axisLabel: { formatter: `{value} ${unit}` } }),
  }
}

/** There is little room beside lying bars; the tooltip shows the whole name. */
function shortened(name: string): string {
  return name.length > 6 ? `${name.slice(0, 6)}...` : name
}

interface PieChart {
  name: string
  slices: readonly NamedValue[]
  /** Text of a slice's tooltip; the share is in percent. */
  tell: (slice: { name: string; value: number; share: number }) => string
  center?: [string, string]
  /** For a pie that should be larger or smaller than others. */
  radius?: string
  /** Text beside a slice. */
  label?: (slice: { name: string; percent?: number }) => string
}

export function pieDrawing(pie: PieChart): Drawing {
  const { name, slices, tell, center = ['50%', '50%'], radius = '62.5%', label = nameAndShare } = pie
  return {
    notice: slices.length ? undefined : NOTHING,
    option: {
      tooltip: sliceTooltip(tell),
      series: [
        {
          type: 'pie',
          name,
          center,
          radius,
          color: [...PALETTE],
          emphasis: { scale: false },
          label: { formatter: label, overflow: 'break', bleedMargin: 4 },
          // On a small phone, long names need the room beside the pie.
          labelLine: { length: 14, length2: 6 },
          data: slices.map(({ name, value }) => ({ name, value })),
        },
      ],
    },
  }
}

function nameAndShare({ name, percent }: { name: string; percent?: number }): string {
  return `${name}\n${percent}%`
}
