import { labelsOf } from '@/common/charts/periods'

const PERIOD_FACTORS: Readonly<Record<string, number>> = { thisYear: 1, lastYear: 0.8, tenDays: 0.05 }

/** Calculates the accounts of one sample company, or of both, from the monthly values that they share. */
export function accountsOf(
  base: readonly number[],
  { period, factor = 1, bothCompanies }: { period: string; factor?: number; bothCompanies: boolean },
): number[] {
  const totalFactor = (PERIOD_FACTORS[period] ?? 1) * factor
  return labelsOf(period).map((_, at) => {
    const value = (base[at] ?? 0) * totalFactor * (at % 2 ? 0.8 : 1)
    return Number((bothCompanies ? value + value : value).toFixed(2))
  })
}
