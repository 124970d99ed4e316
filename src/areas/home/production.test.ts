import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import type { StatisticsRow } from '@/store/records/statistics'
import {
  chartLastYear,
  chartTenDay,
  chartToday,
  chartYear,
  chartYesterday,
  productionOption,
  totalText,
  type Production,
} from './production'

beforeEach(() => void vi.useFakeTimers({ now: new Date('2024-05-31T14:30:00+08:00') }))
afterEach(() => vi.useRealTimers())

const row = (name: string, produced: number | undefined, pumped?: number): StatisticsRow => ({
  name,
  start: `${name.slice(0, 10)}T00:00:00+08:00`,
  values: { 'manufactured-cubic-amount': produced, 'manufactured-pump-cubic-amount': pumped },
})

/** Values of the bars: pumped volumes and other volumes. */
const bars = (production: Production) => productionOption(production).series.map(({ data }) => data)

/** Lines of the tooltip for one bar. */
function tooltipLines(production: Production, index: number, ...visibleSeries: string[]): string[] {
  const { tooltip } = productionOption(production)
  const { formatter } = tooltip as { formatter: (points: object[]) => HTMLElement }
  const points = visibleSeries.map((seriesName) => ({ seriesName, dataIndex: index, name: '', value: 0 }))
  return formatter(points).textContent.split('\n')
}
const BOTH_SERIES = ['泵送方量', '非泵方量']

describe('hourly chart', () => {
  const rows = [row('2024-05-31 08', 30.25, 20), row('2024-05-31 14', 12, 12)]

  test('shows volumes at their hour, up to the current one', () => {
    const [pumped, others] = bars(chartToday(rows))
    expect(pumped).toEqual([0, 0, 0, 0, 0, 0, 0, 0, 20, 0, 0, 0, 0, 0, 12])
    expect(others).toEqual([0, 0, 0, 0, 0, 0, 0, 0, 10.3, 0, 0, 0, 0, 0, 0])
  })

  test('leaves out the current hour until something was produced in it, and shows all hours of yesterday', () => {
    expect(bars(chartToday(rows.slice(0, 1)))[0]).toHaveLength(14)
    vi.setSystemTime('2024-05-31T00:10:00+08:00')
    expect(bars(chartToday([]))[0]).toHaveLength(0)
    expect(bars(chartYesterday([]))[0]).toHaveLength(24)
  })

  test('shows the volume of an hour and the total up to it in the tooltip, for the visible series', () => {
    expect(tooltipLines(chartToday(rows), 14, ...BOTH_SERIES)).toEqual([
      '14:00~14:59',
      '实际泵送方量:12.0方',
      '累计泵送方量:32.0方',
      '实际非泵方量:0.0方',
      '累计非泵方量:10.3方',
    ])
    expect(tooltipLines(chartYesterday(rows), 8, '泵送方量')).toEqual([
      '8:00~8:59',
      '实际泵送方量:20.0',
      '累计泵送方量:20.0',
    ])
  })

  test.each([
    [[], '累计实际生产方量:42.3方'],
    [['非泵方量'], '累计实际泵送方量:32.0方'],
    [['泵送方量'], '累计实际非泵方量:10.3方'],
    [BOTH_SERIES, '累计实际生产方量:0.0方'],
  ])('shows the total without the hidden series %j: %s', (hidden, text) => expect(totalText(rows, hidden)).toBe(text))
})

test('a day without data leaves a gap, and does not shift the other days', () => {
  const chart = chartTenDay([row('2024-05-22', 5), row('2024-05-24', 7, 3), row('2024-05-31', 9)])
  expect(chart.labels).toEqual(['22', '23', '24', '25', '26', '27', '28', '29', '30', '31'])
  expect(bars(chart)).toEqual([
    [0, 0, 3, 0, 0, 0, 0, 0, 0, 0],
    [5, 0, 4, 0, 0, 0, 0, 0, 0, 9],
  ])
  expect(tooltipLines(chart, 2, ...BOTH_SERIES)).toEqual([
    '24号',
    '实际泵送方量:3.0',
    '实际非泵方量:4.0',
    '实际生产方量:7.0',
  ])
})

test('the last ten days can include the end of February', () => {
  vi.setSystemTime('2023-03-03T09:00:00+08:00')
  expect(chartTenDay([]).labels).toEqual(['22', '23', '24', '25', '26', '27', '28', '1', '2', '3'])
})

test('shows volumes at their month, and leaves out the current month until something was produced in it', () => {
  const rows = [row('2024-02', 5), row('2024-05', undefined), { name: '2024-04', start: '' }]
  expect(bars(chartYear(rows))[1]).toEqual([0, 5, 0, 0])
  expect(bars(chartLastYear(rows))[1]).toEqual([0, 5, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0])
  expect(tooltipLines(chartLastYear(rows), 1, '非泵方量')).toEqual(['2月', '实际非泵方量:5.0'])
})
