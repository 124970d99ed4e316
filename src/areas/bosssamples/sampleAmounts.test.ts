import { expect, it } from 'vitest'
import { sampleAmounts } from './sampleAmounts'

const base = [100.005, 200, 33.333, 1, 1, 1, 1, 1, 1, 1, 1, 1]

it.each([
  ['one company', 'thisYear', 1, false, [100, 160, 33.33]],
  ['both companies, added before rounding', 'thisYear', 1, true, [200.01, 320, 66.67]],
  ['a material in the last year', 'lastYear', 0.9, false, [72, 115.2, 24]],
  ['the last ten days', 'tenDays', 0.6, false, [3, 4.8, 1]],
] as const)('calculates the amounts for %s', (_case, period, factor, bothCompanies, expected) => {
  const amounts = sampleAmounts(base, { period, factor, bothCompanies })
  expect(amounts.slice(0, 3)).toEqual(expected)
  expect(amounts).toHaveLength(period === 'tenDays' ? 10 : 12)
})
