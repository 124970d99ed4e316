import type { BossFigures } from '@/store/records/boss'
import { keepTwoDecimal, lastOf } from '@/util/values'

interface Distribution {
  /** All whole strengths from the lowest to the highest; `counts` tells how many blocks reached each. */
  strengths: number[]
  counts: number[]
  /** Standard deviation of the measured strengths, regardless of how many blocks reached each. */
  deviation: number
  /** Percentage of blocks above the required strength; a block that only just reaches it does not pass. */
  passRate: number
}

/** Works out the distribution of the test blocks' strengths. The tests must be sorted by strength. */
export function distributionOf(tests: BossFigures['strengthNormalDistribution'], required: number): Distribution {
  const measured = tests.map(({ actualStrength }) => Number(actualStrength))
  const [lowest = 0, highest = lowest - 1] = [measured[0], lastOf(measured)]
  const strengths = Array.from({ length: Math.ceil(highest + 1 - lowest) }, (_, at) => lowest + at)
  const known = new Map(tests.map(({ count = 0 }, at) => [measured[at], Number(count)]))
  const counts = strengths.map((strength) => known.get(strength) ?? 0)
  const passed = counts.filter((_, at) => (strengths[at] ?? 0) > required)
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
  return values.reduce((all, value) => all + value, 0)
}
