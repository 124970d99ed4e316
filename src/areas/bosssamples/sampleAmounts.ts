import { labelsOf } from '@/common/charts/periods'

const PERIOD_FACTORS: Readonly<Record<string, number>> = { thisYear: 1, lastYear: 0.8, tenDays: 0.05 }

/**
 * Calculates the sample amounts of a chart of payables or receivables, one for each month or day of the period. `base`
 * contains twelve amounts of one company. This function lowers every second one by 20 %. The other company has the same
 * amounts.
 */
export function sampleAmounts(
  base: readonly number[],
  { period, factor = 1, bothCompanies }: { period: string; factor?: number; bothCompanies: boolean },
): number[] {
  const totalFactor = (PERIOD_FACTORS[period] ?? 1) * factor
  return labelsOf(period).map((_, index) => {
    const value = (base[index] ?? 0) * totalFactor * (index % 2 ? 0.8 : 1)
    return Number((bothCompanies ? value + value : value).toFixed(2))
  })
}
