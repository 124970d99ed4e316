import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { passRates, strengthDrawing } from './quality'

beforeEach(() => void vi.useFakeTimers({ now: new Date(2024, 4, 20) }))
afterEach(() => void vi.useRealTimers())

const blocks = (...tests: [strength: number, count: number][]) =>
  tests.map(([actualStrength, count]) => ({ actualStrength, count }))

test.each([
  [
    'blocks below and above the required strength',
    blocks([30, 2], [32, 5], [34, 3]),
    32,
    '标准差:2 合格率:30%',
    [2, 0, 5, 0, 3],
  ],
  [
    'numbers as text',
    [{ actualStrength: '30', count: '2' }, ...blocks([31, 1])],
    30,
    '标准差:0.71 合格率:33.33%',
    [2, 1],
  ],
  ['a single strength', blocks([35, 4]), 32, '标准差:0 合格率:100%', [4]],
  ['tests without any blocks', blocks([30, 0], [31, 0]), 30, '标准差:0.71 合格率:0%', [0, 0]],
  ['no required strength', blocks([30, 1], [31, 1]), NaN, '标准差:0.71 合格率:0%', [1, 1]],
  ['no tests', [], 32, '标准差:0 合格率:0%', []],
])('calculates the distribution of strengths for %s', (_case, tests, required, text, counts) => {
  const drawing = strengthDrawing(tests, required)
  expect(drawing.summary?.join(' ')).toBe(text)
  expect(drawing.option.series[0]?.data).toEqual(counts)
})

const rates = (...tests: [date: string, value: number][]) => tests.map(([date, value]) => ({ date, value }))

test.each([
  ['thisYear', rates(['2024-01', 0.9512], ['2024-03', 0.98]), [95.1, 0, 98]],
  ['lastYear', rates(['2023-02', 1]), [0, 100, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0]],
  ['tenDays', rates(['2024-05-10', 0.9], ['2024-05-12', 0.8]), [0, 80, 0, 0, 0, 0, 0, 0, 0, 0]],
  ['thisYear', [{ date: '2024-01' }, ...rates(['2024-02', 0.98])], [0, 98]],
  ['thisYear', [], []],
  ['lastYear', undefined, []],
])('calculates the pass rates of %s from %j', (period, tests, percents) => {
  expect(passRates(tests, period)).toEqual(percents)
})
