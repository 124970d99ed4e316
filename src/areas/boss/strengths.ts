import type { BossStatistics } from '@/store/records/boss'
import { keepTwoDecimal, lastOf } from '@/util/values'

interface Distribution {
  /**
   * The strengths from the lowest to the highest in steps of one. `counts` has the number of test blocks for each. Tests
   * between two steps are left out.
   */
  strengths: number[]
  counts: number[]
  /** Standard deviation of the measured strengths, not weighted by the number of blocks. */
  deviation: number
  /** Percentage of blocks above the required strength. A block that only just reaches it doesn't pass. */
  passRate: number
}

/** Calculates the distribution of the test blocks' strengths. The tests must be sorted by strength. */
export function distributionOf(tests: BossStatistics['strengthNormalDistribution'], required: number): Distribution {
  const measured = tests.map(({ actualStrength }) => Number(actualStrength))
  // Without tests, the list of strengths is empty.
  const [lowest = 0, highest = lowest - 1] = [measured[0], lastOf(measured)]
  const strengths = Array.from({ length: Math.ceil(highest + 1 - lowest) }, (_, index) => lowest + index)
  const countByStrength = new Map(tests.map(({ count = 0 }, index) => [measured[index], Number(count)]))
  const counts = strengths.map((strength) => countByStrength.get(strength) ?? 0)
  const passed = counts.filter((_, index) => (strengths[index] ?? 0) > required)
  return {
    strengths,
    counts,
    deviation: deviationOf(measured),
    passRate: keepTwoDecimal((100 * sum(passed)) / (sum(counts) || 1)),
  }
}

function deviationOf(values: readonly number[]): number {
  if (values.length < 2) return 0
  const mean = sum(values) / values.length
  return Math.sqrt(sum(values.map((value) => (value - mean) ** 2)) / (values.length - 1))
}

function sum(values: readonly number[]): number {
  return values.reduce((total, value) => total + value, 0)
}
