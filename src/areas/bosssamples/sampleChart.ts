import type { FunctionalComponent } from 'vue'
import { defineChart, type AnalysisChart, type PickerRow, type Query, type TabRow } from '@/common/charts/analysis'
import { pieDrawing, seriesDrawing, type Drawing, type SeriesChart } from '@/common/charts/drawings'
import type { NamedValue } from '@/store/records/boss'
import { formatNum } from '@/util/values'

type Chart = FunctionalComponent<{ title?: string }>
type Branch<Data> = Readonly<Record<string, Data>>
type Draw<Data> = (data: Data, period: string) => Drawing
type ChartOptions = Pick<AnalysisChart<unknown>, 'caption' | 'height' | 'bare'> & {
  /** A picker above the tabs. The user's choice in it does not change the chart. */
  picker?: PickerRow
}

export const MATERIALS = tabs('material', { 水泥: 'cement', 砂石: 'sand', 矿粉: 'mineral', 外加剂: 'admixture' })
/** Companies in the samples, both as customers and as suppliers. */
const COMPANIES = ['甲公司', '乙公司']

/** A pie chart needs more height and no legend. */
export const PIE = { height: 256, bare: true } satisfies ChartOptions

export function fixedChart(drawing: Drawing, options?: ChartOptions): Chart {
  return defineChart({ ...options, load: async () => drawing, draw: () => drawing })
}

/** Defines a chart of built-in data. Each row of tabs selects a branch of the data. */
export function sampleChart<Data>(
  rows: readonly [TabRow],
  data: Branch<Data>,
  draw: Draw<Data>,
  options?: ChartOptions,
): Chart
export function sampleChart<Data>(
  rows: readonly [TabRow, TabRow],
  data: Branch<Branch<Data>>,
  draw: Draw<Data>,
  options?: ChartOptions,
): Chart
export function sampleChart(
  rows: readonly TabRow[],
  data: unknown,
  draw: Draw<never>,
  options: ChartOptions = {},
): Chart {
  const { picker, ...chartOptions } = options
  const selectData = (query: Query) =>
    rows.reduce((branch, { key }) => (branch as Branch<unknown>)[query[key] ?? ''], data) as never
  return defineChart({
    ...chartOptions,
    controls: picker ? [picker, ...rows] : rows,
    load: async (query) => selectData(query),
    draw: (selected, { timeLimit = '' }) => draw(selected, timeLimit),
  })
}

export function tabs(key: string, values: Readonly<Record<string, string>>): TabRow {
  return { key, tabs: Object.entries(values).map(([title, value]) => ({ title, value })) }
}

export function companyPicker(label: string, names: readonly string[] = COMPANIES): PickerRow {
  return { key: 'company', label, names: async () => names, all: true }
}

interface LineOptions extends Pick<Partial<SeriesChart>, 'axes' | 'legend' | 'tip'> {
  period?: string
  type?: 'line' | 'bar'
  /** Number of decimals. By default, values are not rounded. */
  decimals?: number
}

/** Draws lines or bars with the same unit, over the months of a year or the last ten days. */
export function lines(
  series: Readonly<Record<string, readonly number[]>>,
  unit: string,
  { period = 'thisYear', type, decimals, ...more }: LineOptions = {},
): Drawing {
  const formatValue = (value: number) => (decimals === undefined ? value : value.toFixed(decimals)) + unit
  return seriesDrawing({
    period,
    series: Object.entries(series).map(([name, data]) => ({ name, data, type, formatValue })),
    ...more,
  })
}

/** Compares this year with the last one. The tooltip begins with the subject, if there is one. */
export function compareYears(
  { thisYear, lastYear }: Record<'thisYear' | 'lastYear', readonly number[]>,
  unit: string,
  subject?: string,
): Drawing {
  const tip: SeriesChart['tip'] = (month, values) => [
    subject ?? '',
    ...values.map(({ name, text }) => `${name}${month}:${text}`),
  ]
  return lines({ 今年: thisYear, 去年: lastYear }, unit, subject ? { tip } : {})
}

/** Draws a pie chart. With a unit, the tooltip also shows the values. */
export function pie(name: string, slices: readonly NamedValue[], unit?: string, radius?: string): Drawing {
  return pieDrawing({
    name,
    slices,
    radius,
    formatValue: ({ name, value, share }) =>
      unit === undefined ? `${name}: ${share}%` : `${name}: ${formatNum(value)}${unit} (${share}%)`,
  })
}
