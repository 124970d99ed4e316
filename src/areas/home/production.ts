import { hourOrMonth, placeRows } from '@/common/charts/placeRows'
import type { ChartOption } from '@/common/charts/renderer'
import { axisTooltip } from '@/common/charts/tooltip'
import type { StatisticsRow } from '@/store/records/statistics'
import { DateUtil, readDate } from '@/util/dateUtil'
import { groupThousands, keepOneDecimal } from '@/util/values'

/** Produced concrete in cubic metres, and the part of it that was poured by pump. */
interface Volume {
  produced: number
  pumped: number
}

/** Data of one tab of the production chart. */
export interface Production {
  /** Labels of the whole axis. `volumes` leaves out periods in the future. */
  labels: string[]
  volumes: Volume[]
  tooltip: (place: number, shown: readonly Series[]) => string[]
}

interface Series {
  name: string
  color: string
  of: (volume: Volume) => number
}

const PUMPED: Series = { name: '泵送方量', color: '#45c8dc', of: ({ pumped }) => pumped }
const NOT_PUMPED: Series = { name: '非泵方量', color: '#cb9bff', of: ({ produced, pumped }) => produced - pumped }
const SERIES = [PUMPED, NOT_PUMPED]
export const SERIES_NAMES = SERIES.map(({ name }) => name)

export function chartToday(rows: readonly StatisticsRow[], now = new Date()): Production {
  return byHour(upToNow(place(rows, 24, hourOrMonth), now.getHours()), '方')
}

export function chartYesterday(rows: readonly StatisticsRow[]): Production {
  return byHour(place(rows, 24, hourOrMonth), '')
}

/** Places each row by its date, so that a day without a row stays empty. */
export function chartTenDay(rows: readonly StatisticsRow[]): Production {
  const days = Array.from({ length: 10 }, (_, at) => DateUtil.getDayAfterToday(at - 9))
  const dates = days.map(DateUtil.getDate)
  return byDate(
    days.map((day) => String(day.getDate())),
    place(rows, 10, ({ start }) => dates.indexOf(DateUtil.getDate(readDate(start).toDate()))),
    '号',
  )
}

export function chartYear(rows: readonly StatisticsRow[], now = new Date()): Production {
  return byMonth(
    upToNow(
      place(rows, 12, (row) => hourOrMonth(row) - 1),
      now.getMonth(),
    ),
  )
}

export function chartLastYear(rows: readonly StatisticsRow[]): Production {
  return byMonth(place(rows, 12, (row) => hourOrMonth(row) - 1))
}

/** Text below the chart: the total of all rows, for the visible series. */
export function totalText(rows: readonly StatisticsRow[], hidden: readonly string[]): string {
  const shown = SERIES.filter(({ name }) => !hidden.includes(name))
  const [only] = shown.length === 1 ? shown : []
  const total = sum(rows.map(volumeOf))
  return `累计实际${only?.name ?? '生产方量'}:${text(only ? only.of(total) : shown.length ? total.produced : 0)}方`
}

export function productionOption({ labels, volumes, tooltip }: Production): ChartOption {
  return {
    grid: { top: 12, left: 60, right: 15, bottom: 20 },
    tooltip: axisTooltip((points) => {
      const shown = SERIES.filter(({ name }) => points.some(({ series }) => series === name))
      return points[0] ? tooltip(points[0].index, shown) : []
    }, 'shadow'),
    xAxis: { type: 'category', data: labels, axisTick: { alignWithLabel: true } },
    // The chart is low on a phone. With more grid lines, their labels would not fit.
    yAxis: { type: 'value', splitNumber: 3 },
    series: SERIES.map(({ name, color, of }) => ({
      type: 'bar',
      stack: 'volume',
      barMaxWidth: 28,
      name,
      color,
      data: volumes.map((volume) => keepOneDecimal(of(volume))),
    })),
  }
}

function byHour(volumes: Volume[], unit: string): Production {
  return {
    labels: Array.from({ length: 24 }, (_, hour) => String(hour)),
    volumes,
    tooltip: (hour, shown) => {
      const soFar = sum(volumes.slice(0, hour + 1))
      return [
        `${hour}:00~${hour}:59`,
        ...shown.flatMap(({ name, of }) => [
          `实际${name}:${text(of(volumes[hour] ?? NOTHING))}${unit}`,
          `累计${name}:${text(of(soFar))}${unit}`,
        ]),
      ]
    },
  }
}

function byMonth(volumes: Volume[]): Production {
  const months = Array.from({ length: 12 }, (_, at) => String(at + 1))
  return byDate(months, volumes, '月')
}

function byDate(labels: string[], volumes: Volume[], unit: string): Production {
  return {
    labels,
    volumes,
    tooltip: (at, shown) => {
      const volume = volumes[at] ?? NOTHING
      return [
        `${labels[at]}${unit}`,
        ...shown.map(({ name, of }) => `实际${name}:${text(of(volume))}`),
        ...(shown.length === SERIES.length ? [`实际生产方量:${text(volume.produced)}`] : []),
      ]
    },
  }
}

const NOTHING: Volume = { produced: 0, pumped: 0 }

function place(...axis: Parameters<typeof placeRows>): Volume[] {
  return placeRows(...axis).map((rows) => sum(rows.map(volumeOf)))
}

/** Leaves out future periods, and the current one until something was produced in it. */
function upToNow(volumes: Volume[], present: number): Volume[] {
  const { produced, pumped } = volumes[present] ?? NOTHING
  return volumes.slice(0, produced || pumped ? present + 1 : present)
}

function volumeOf({ values }: StatisticsRow): Volume {
  return {
    produced: values?.['manufactured-cubic-amount'] ?? 0,
    pumped: values?.['manufactured-pump-cubic-amount'] ?? 0,
  }
}

function sum(volumes: readonly Volume[]): Volume {
  return volumes.reduce((all, { produced, pumped }) => {
    return { produced: all.produced + produced, pumped: all.pumped + pumped }
  }, NOTHING)
}

function text(volume: number): string {
  return groupThousands(keepOneDecimal(volume).toFixed(1))
}
