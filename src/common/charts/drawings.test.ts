import { afterEach, expect, test, vi } from 'vitest'
import { seriesDrawing, type DrawnSeries } from './drawings'

afterEach(() => {
  vi.useRealTimers()
})

const bars = (data: number[], name = '') => ({ name, data, type: 'bar', formatValue: String }) satisfies DrawnSeries

test.each([
  ['uses the last complete month', '2024-03-02', [5, 6, 1], ['2月', '今年:6', '去年:9']],
  ['does not compare January before it has ended', '2024-01-02', [5], ['1月截至今日', '今年:5']],
  ['has no values before the first ones of the year', '2024-01-02', [], ['1月截至今日', '暂无数据']],
  ['uses the last complete month if the current one has no data', '2024-03-02', [5, 6, 0], ['2月', '今年:6', '去年:9']],
  [
    'uses the last complete month if the whole year has no data',
    '2024-12-05',
    Array(12).fill(0),
    ['11月', '今年:0', '去年:9'],
  ],
])('text above a chart that compares two years: %s', (_what, now, thisYear, texts) => {
  vi.useFakeTimers({ now: new Date(`${now}T12:00:00`) })
  const series = [bars(thisYear, '今年'), { ...bars(Array(12).fill(9), '去年'), isPreviousYear: true }]
  expect(seriesDrawing({ period: 'thisYear', series }).summary).toEqual(texts)
})

test('a long ranking initially shows only its largest rows, in their original order, and can show all rows', () => {
  const values = Array.from({ length: 120 }, (_, index) => (index * 7) % 120)
  const ranking = seriesDrawing({ labels: values.map(String), horizontal: true, series: [bars(values)] })
  const shown = ranking.option.series[0]?.data as number[]
  expect(shown).toEqual(values.filter((value) => value >= 100))
  expect(ranking.complete?.rows).toBe(120)
  expect(ranking.complete?.drawing.option.series[0]?.data).toEqual(values)
  expect(ranking.complete?.drawing.height).toBeGreaterThanOrEqual(120 * 20)
})

test.each([
  ['are vertical if their names fit', ['甲', '乙'], 'xAxis'],
  ['are horizontal if their names are long', ['钱塘湾混凝土有限公司', '柯桥城建新型建材有限公司', '丙'], 'yAxis'],
])('the bars of companies %s', (_how, labels, axis) => {
  const { option } = seriesDrawing({ labels, comparesCompanies: true, series: [bars(labels.map(() => 1))] })
  expect(option).toMatchObject({ [axis]: { type: 'category', data: labels } })
})
