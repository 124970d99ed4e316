import { hourOrMonth, groupRowsByPosition } from '@/common/charts/groupRowsByPosition'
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
  tooltip: (index: number, visible: readonly Series[]) => string[]
}

interface Series {
  name: string
  color: string
  getVolume: (volume: Volume) => number
}

const PUMPED: Series = { name: '泵送方量', color: '#45c8dc', getVolume: ({ pumped }) => pumped }
const NOT_PUMPED: Series = {
  name: '非泵方量',
  color: '#cb9bff',
  getVolume: ({ produced, pumped }) => produced - pumped,
}
const SERIES = [PUMPED, NOT_PUMPED]
export const SERIES_NAMES = SERIES.map(({ name }) => name)

export function chartToday(rows: readonly StatisticsRow[], now = new Date()): Production {
  return chartByHour(upToNow(placeVolumes(rows, 24, hourOrMonth), now.getHours()), '方')
}

/** Unlike those of today's chart, the tooltips show no unit. */
export function chartYesterday(rows: readonly StatisticsRow[]): Production {
  return chartByHour(placeVolumes(rows, 24, hourOrMonth), '')
}

/** Places each row by its date, so that a day without a row stays empty. */
export function chartTenDay(rows: readonly StatisticsRow[]): Production {
  const days = Array.from({ length: 10 }, (_, index) => DateUtil.getDayAfterToday(index - 9))
  const dates = days.map(DateUtil.getDate)
  return chartByLabel(
    days.map((day) => String(day.getDate())),
    placeVolumes(rows, 10, ({ start }) => dates.indexOf(DateUtil.getDate(readDate(start).toDate()))),
    '号',
  )
}

export function chartYear(rows: readonly StatisticsRow[], now = new Date()): Production {
  return chartByMonth(
    upToNow(
      placeVolumes(rows, 12, (row) => hourOrMonth(row) - 1),
      now.getMonth(),
    ),
  )
}

export function chartLastYear(rows: readonly StatisticsRow[]): Production {
  return chartByMonth(placeVolumes(rows, 12, (row) => hourOrMonth(row) - 1))
}

/** Text below the chart: the total of all rows, for the visible series. */
export function totalText(rows: readonly StatisticsRow[], hidden: readonly string[]): string {
  const visible = SERIES.filter(({ name }) => !hidden.includes(name))
  const [onlySeries] = visible.length === 1 ? visible : []
  const total = sum(rows.map(volumeOf))
  const volume = onlySeries ? onlySeries.getVolume(total) : visible.length ? total.produced : 0
  return `累计实际${onlySeries?.name ?? '生产方量'}:${formatVolume(volume)}方`
}

export function productionOption({ labels, volumes, tooltip }: Production): ChartOption {
  return {
    grid: { top: 12, left: 60, right: 15, bottom: 20 },
    tooltip: axisTooltip((points) => {
      const visible = SERIES.filter(({ name }) => points.some(({ series }) => series === name))
      return points[0] ? tooltip(points[0].index, visible) : []
    }, 'shadow'),
    xAxis: { type: 'category', data: labels, axisTick: { alignWithLabel: true } },
    // The chart is low on a phone. With more grid lines, their labels would not fit.
    yAxis: { type: 'value', splitNumber: 3 },
    series: SERIES.map(({ name, color, getVolume }) => ({
      type: 'bar',
      stack: 'volume',
      barMaxWidth: 28,
      name,
      color,
      data: volumes.map((volume) => keepOneDecimal(getVolume(volume))),
    })),
  }
}

function chartByHour(volumes: Volume[], unit: string): Production {
  return {
    labels: Array.from({ length: 24 }, (_, hour) => String(hour)),
    volumes,
    tooltip: (hour, visible) => {
      const soFar = sum(volumes.slice(0, hour + 1))
      return [
        `${hour}:00~${hour}:59`,
        ...visible.flatMap(({ name, getVolume }) => [
          `实际${name}:${formatVolume(getVolume(volumes[hour] ?? NO_VOLUME))}${unit}`,
          `累计${name}:${formatVolume(getVolume(soFar))}${unit}`,
        ]),
      ]
    },
  }
}

function chartByMonth(volumes: Volume[]): Production {
  const months = Array.from({ length: 12 }, (_, index) => String(index + 1))
  return chartByLabel(months, volumes, '月')
}

function chartByLabel(labels: string[], volumes: Volume[], labelSuffix: string): Production {
  return {
    labels,
    volumes,
    tooltip: (index, visible) => {
      const volume = volumes[index] ?? NO_VOLUME
      return [
        `${labels[index]}${labelSuffix}`,
        ...visible.map(({ name, getVolume }) => `实际${name}:${formatVolume(getVolume(volume))}`),
        ...(visible.length === SERIES.length ? [`实际生产方量:${formatVolume(volume.produced)}`] : []),
      ]
    },
  }
}

const NO_VOLUME: Volume = { produced: 0, pumped: 0 }

function placeVolumes(...args: Parameters<typeof groupRowsByPosition>): Volume[] {
  return groupRowsByPosition(...args).map((rows) => sum(rows.map(volumeOf)))
}

/** Leaves out future periods, and the current one until something was produced in it. */
function upToNow(volumes: Volume[], current: number): Volume[] {
  const { produced, pumped } = volumes[current] ?? NO_VOLUME
  return volumes.slice(0, produced || pumped ? current + 1 : current)
}

function volumeOf({ values }: StatisticsRow): Volume {
  return {
    produced: values?.['manufactured-cubic-amount'] ?? 0,
    pumped: values?.['manufactured-pump-cubic-amount'] ?? 0,
  }
}

function sum(volumes: readonly Volume[]): Volume {
  return volumes.reduce((total, { produced, pumped }) => {
    return { produced: total.produced + produced, pumped: total.pumped + pumped }
  }, NO_VOLUME)
}

function formatVolume(volume: number): string {
  return groupThousands(keepOneDecimal(volume).toFixed(1))
}
