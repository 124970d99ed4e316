import type { ChartOption } from '@/common/charts/renderer'
import { axisTooltip } from '@/common/charts/tooltip'
import type { ProduceSplit } from '@/store/records/boss'
import { DateUtil } from '@/util/dateUtil'
import { keepOneDecimal } from '@/util/values'

export type TimeLimit = 'today' | 'yesterday' | 'tenDays' | 'thisYear' | 'lastYear'

/** The places on a period's axis, and what the tooltip says of one of them. */
interface Axis {
  labels: () => string[]
  lead: (label: string) => string
  /** Places that are drawn even when nothing is known of them. */
  drawn?: () => number
}

const hours: Axis = { labels: () => numbers(24, 0), lead: (hour) => `${hour}:00~${hour}:59` }
const months: Axis = { labels: () => numbers(12, 1), lead: (month) => `${month}月` }

export const AXES: Readonly<Record<TimeLimit, Axis>> = {
  today: hours,
  yesterday: hours,
  tenDays: {
    labels: () => numbers(10, -9).map((days) => String(DateUtil.getDayAfterToday(Number(days)).getDate())),
    lead: (day) => `${day}号`,
  },
  thisYear: { ...months, drawn: () => new Date().getMonth() + 1 },
  lastYear: { ...months, drawn: () => 12 },
}

const SERIES = { 泵送方量: 'pump', 非泵方量: 'unPump' } as const
export const SERIES_NAMES = Object.keys(SERIES)

/** What a company produced in a period, by pump and otherwise. */
export function splitOption(period: TimeLimit, split: ProduceSplit): ChartOption {
  const { labels, lead, drawn } = AXES[period]
  const { length } = split.pump
  const places = Math.max(length, drawn?.() ?? (length ? 0 : labels().length))
  return {
    grid: { top: 12, left: 60, right: 15, bottom: 20 },
    tooltip: axisTooltip((points) => {
      const shown = points.map(({ series, value }) => ({ series, value: Number(value) }))
      const total = shown.reduce((sum, { value }) => sum + value, 0)
      return [
        lead(points[0]?.label ?? ''),
        ...shown.map(({ series, value }) => `${series}:${value}方`),
        `生产方量:${keepOneDecimal(total)}方`,
      ]
    }, 'shadow'),
    xAxis: { type: 'category', data: labels(), axisTick: { alignWithLabel: true } },
    yAxis: { type: 'value', splitNumber: 3 },
    series: Object.entries(SERIES).map(([name, kind]) => ({
      type: 'bar',
      stack: 'volume',
      name,
      data: Array.from({ length: places }, (_, at) => keepOneDecimal(split[kind][at]?.value ?? 0)),
    })),
  }
}

/** The line below the chart: all that was produced, as far as it is shown. */
export function splitText(split: ProduceSplit, hidden: readonly string[]): string {
  const shown = Object.entries(SERIES).filter(([name]) => !hidden.includes(name))
  const total = shown.flatMap(([, kind]) => split[kind]).reduce((sum, { value }) => sum + value, 0)
  const [only] = shown.length === 1 ? shown : []
  return `累计实际${only?.[0] ?? '生产方量'}:${keepOneDecimal(total)}方`
}

function numbers(count: number, first: number): string[] {
  return Array.from({ length: count }, (_, at) => String(first + at))
}

export interface PeriodTab {
  title: string
  period: TimeLimit
}

/** The present year has a name of its own on each page. */
export function periodTabs(thisYear: '今年' | '本年'): readonly [PeriodTab, ...PeriodTab[]] {
  return [
    { title: '今日', period: 'today' },
    { title: '昨天', period: 'yesterday' },
    { title: '十日', period: 'tenDays' },
    { title: thisYear, period: 'thisYear' },
    { title: '去年', period: 'lastYear' },
  ]
}
