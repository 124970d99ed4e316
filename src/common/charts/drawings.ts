import type { NamedValue } from '@/store/records/boss'
import { groupThousands } from '@/util/values'
import { labelsOf, countStartedUnits } from './periods'
import type { ChartOption } from './renderer'
import { PALETTE } from './theme'
import { axisTooltip, sliceTooltip } from './tooltip'

export interface Drawing {
  option: ChartOption
  /** Names of the series that the user can hide, in display order. */
  legend?: readonly string[]
  /** The most important values as text, shown above the chart. */
  summary?: readonly string[]
  /** Shown instead of the chart. */
  notice?: string
  /** Minimum height of the plot in pixels, for charts with many rows. */
  height?: number
  /** The complete chart and its number of rows, if this one shows only the largest rows of a long list. */
  complete?: { rows: number; drawing: Drawing }
}

const NO_DATA = '暂无数据'
/** In pixels: the total width for names below vertical bars on a small phone, and the width of a character. */
const [NAMES_WIDTH, CHARACTER_WIDTH] = [230, 13]
/** In pixels: the height of a name beside horizontal bars, and of each bar. */
const [NAME_HEIGHT, BAR_HEIGHT] = [24, 14]
/** A list with more than `MAX_ROWS` rows initially shows only its `INITIAL_ROWS` largest ones. */
const [MAX_ROWS, INITIAL_ROWS] = [40, 20]

export interface DrawnSeries {
  name: string
  /** One value for each label. Undefined leaves a gap. */
  data: readonly (number | undefined)[]
  /** Formats a value with its unit. */
  formatValue: (value: number, label: string) => string
  type?: 'line' | 'bar'
  smooth?: boolean
  /** Index of its value axis in `axes`. */
  axis?: number
  /** Color for a bar that should stand out. */
  color?: (value: number) => string | undefined
  /** The values of the previous year. The text above the chart compares them only with complete months. */
  isPreviousYear?: boolean
}

export interface ValueAxis {
  name?: string
  unit?: '%'
  /** Minimum and maximum of the axis. By default, they depend on the data. */
  range?: readonly [number, number]
  /** Starts the axis near the smallest value instead of 0, so that small changes are visible. */
  startsNearMinimum?: boolean
}

export interface SeriesChart {
  /** The period whose hours, days or months label the axis, unless `labels` are given. */
  period?: string
  labels?: readonly string[]
  series: readonly DrawnSeries[]
  /** The names of all series by default; an empty list for a single series that needs no name. */
  legend?: readonly string[]
  /** The left axis, then the right one. */
  axes?: readonly [ValueAxis, ValueAxis?]
  /** Draws horizontal bars, with the first label at the bottom. */
  horizontal?: boolean
  /**
   * The series or the labels are companies. The tooltip then shows the series' colors, and the summary has no values.
   * Bars are horizontal if their labels are too long to fit below them.
   */
  comparesCompanies?: boolean
  /**
   * Index of a series, by default of the first one. The text above the chart shows the values of the latest hour,
   * day or month in which this series is not zero.
   */
  referenceSeries?: number
  /** Lines of the tooltip; by default the label, then one line for each series. */
  tip?: (label: string, values: readonly { name: string; text: string }[]) => string[]
}

/** Draws lines and bars over hours, days, months or names. A long list shows only its largest rows at first. */
export function seriesDrawing(chart: SeriesChart): Drawing {
  const complete = drawSeries(chart)
  const { labels = [], series } = chart
  if (!complete.height || labels.length <= MAX_ROWS) return complete
  const valueAt = (row: number) => series[0]?.data[row] ?? 0
  const rows = labels.map((_, row) => row).sort((a, b) => valueAt(b) - valueAt(a))
  const largest = rows.slice(0, INITIAL_ROWS).sort((a, b) => a - b)
  const initial = drawSeries({
    ...chart,
    labels: largest.map((row) => labels[row] ?? ''),
    series: series.map((one) => ({ ...one, data: largest.map((row) => one.data[row]) })),
  })
  return { ...initial, complete: { rows: labels.length, drawing: complete } }
}

function drawSeries(chart: SeriesChart): Drawing {
  const {
    series,
    legend = series.map(({ name }) => name),
    axes = [{}],
    comparesCompanies,
    referenceSeries = 0,
    tip,
  } = chart
  const { labels = labelsOf(chart.period) } = chart
  const hasBars = series.some(({ type }) => type === 'bar')
  const isCrowded = labels.some(({ length }) => length * CHARACTER_WIDTH > NAMES_WIDTH / labels.length)
  const horizontal = chart.horizontal || (comparesCompanies && hasBars && isCrowded)

  const colon = comparesCompanies ? '：' : ':'
  const textOf = (name: string, value: unknown, label: string) =>
    value === undefined
      ? ''
      : groupThousands(series.find((one) => one.name === name)?.formatValue(Number(value), label) ?? '')

  const categoryAxis = {
    type: 'category' as const,
    data: [...labels],
    boundaryGap: hasBars || Boolean(horizontal),
    // With the option `horizontal`, the first label is at the bottom. Companies are listed from the top.
    inverse: horizontal && !chart.horizontal,
    axisLabel: horizontal
      ? { formatter: shortenName }
      : comparesCompanies && hasBars
        ? { interval: 0 }
        : { hideOverlap: true },
  }
  const valueAxes = axes.flatMap((axis) => axis ?? []).map(toValueAxis)
  const { latest, isIncomplete } = findLatest(chart, series[referenceSeries]?.data)
  const latestValues = series
    .filter(({ data, isPreviousYear }) => data[latest] !== undefined && !(isIncomplete && isPreviousYear))
    .map(({ name, data }) => name + colon + textOf(name, data[latest], labels[latest] ?? ''))
  const latestTexts = [
    `${labels[latest] ?? ''}${isIncomplete ? '截至今日' : ''}`,
    ...(latestValues.length ? latestValues : [NO_DATA]),
  ]
  const isEmpty = series.every(({ data }) => !data.length)
  /** Set for rankings, which show each value after its bar. */
  const ranking = horizontal && series.length === 1 ? series[0] : undefined
  const barTexts = ranking?.data.map((value, index) => textOf(ranking.name, value, labels[index] ?? '')) ?? []

  return {
    legend,
    // Without rows, the chart would only have empty axes.
    notice: horizontal && isEmpty ? NO_DATA : undefined,
    height: horizontal ? labels.length * Math.max(NAME_HEIGHT, series.length * BAR_HEIGHT) : undefined,
    summary: isEmpty && !horizontal ? [NO_DATA] : horizontal || comparesCompanies ? [] : latestTexts,
    option: {
      grid: {
        top: axes.some((axis) => axis?.name) ? 30 : 12,
        left: horizontal ? 112 : 60,
        right: axes.length > 1 ? 56 : 20 + 8 * Math.max(0, ...barTexts.map(({ length }) => length)),
        bottom: 24,
      },
      tooltip: axisTooltip(
        (points) => {
          const label = points[0]?.label ?? ''
          const values = points.map(({ series: name, value, color }) => {
            return { name, text: textOf(name, value, label), color }
          })
          if (tip) return tip(label, values)
          const lines = values.map(({ name, text, color }) => ({ mark: color, text: name + colon + text }))
          return [label, ...(comparesCompanies ? lines : lines.map(({ text }) => text))]
        },
        hasBars ? 'shadow' : 'line',
      ),
      xAxis: horizontal ? valueAxes : categoryAxis,
      yAxis: horizontal ? categoryAxis : valueAxes,
      series: series.map(({ name, data, type = 'line', smooth, axis = 0, color }) => ({
        name,
        data: color ? data.map((value) => ({ value, itemStyle: { color: color(value ?? 0) } })) : [...data],
        ...(type === 'bar' ? { type, barMaxWidth: 28 } : { type, smooth }),
        ...(ranking && {
          label: { show: true, position: 'right', formatter: ({ dataIndex }) => barTexts[dataIndex] ?? '' },
        }),
        ...(horizontal ? {} : { yAxisIndex: axis }),
      })),
    },
  }
}

/**
 * Returns the position of the latest value that is not zero. If all are zero, it returns the last hour, day or month
 * that has started. If the chart also shows the previous year, it skips the current month, which is incomplete. In
 * January, there is no earlier month, so `isIncomplete` is true.
 */
function findLatest({ period, series }: SeriesChart, data: DrawnSeries['data'] = []) {
  const started = Math.min(data.length, countStartedUnits(period))
  const latest = data
    .slice(0, started)
    .reduce<number>((last, value, index) => (value ? index : last), Math.max(started - 1, 0))
  const comparesYears = series.some(({ isPreviousYear }) => isPreviousYear)
  const isIncomplete = comparesYears && latest === countStartedUnits('thisYear') - 1
  return isIncomplete && latest ? { latest: latest - 1, isIncomplete: false } : { latest, isIncomplete }
}

function toValueAxis({ name, unit, range, startsNearMinimum }: ValueAxis, index: number) {
  return {
    type: 'value' as const,
    name,
    // Both axes share their grid lines.
    alignTicks: index > 0,
    splitNumber: 3,
    scale: startsNearMinimum,
    ...(range && { min: range[0], max: range[1], interval: index ? undefined : (range[1] - range[0]) / 5 }),
    ...(unit && { axisLabel: { formatter: `{value} ${unit}` } }),
  }
}

/** Shortens a name to fit beside a horizontal bar. The tooltip shows the full name. */
function shortenName(name: string): string {
  return name.length > 6 ? `${name.slice(0, 6)}...` : name
}

interface PieChart {
  name: string
  slices: readonly NamedValue[]
  /** Text of a slice's tooltip; the share is in percent. */
  formatValue: (slice: { name: string; value: number; share: number }) => string
  center?: [string, string]
  /** For a pie that should be larger or smaller than others. */
  radius?: string
  /** Text beside a slice. */
  label?: (slice: { name: string; percent?: number }) => string
}

export function pieDrawing(pie: PieChart): Drawing {
  const { name, slices, formatValue, center = ['50%', '50%'], radius = '62.5%', label = nameAndShare } = pie
  return {
    notice: slices.length ? undefined : NO_DATA,
    option: {
      tooltip: sliceTooltip(formatValue),
      series: [
        {
          type: 'pie',
          name,
          center,
          radius,
          color: [...PALETTE],
          emphasis: { scale: false },
          labelLayout: { hideOverlap: true },
          label: { formatter: label, overflow: 'break', bleedMargin: 4 },
          // Short lines leave more room for long names on a small phone.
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
