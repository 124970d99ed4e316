import { labelsOf } from '@/common/charts/periods'

const PERIODS: Readonly<Record<string, number>> = { thisYear: 1, lastYear: 0.8, tenDays: 0.05 }

/** Calculates the accounts of one sample company, or of `both`, from the monthly values that they share. */
export function accountsOf(
  base: readonly number[],
  { period, part = 1, both }: { period: string; part?: number; both: boolean },
): number[] {
  const factor = (PERIODS[period] ?? 1) * part
  return labelsOf(period).map((_, at) => {
    const one = (base[at] ?? 0) * factor * (at % 2 ? 0.8 : 1)
    return Number((both ? one + one : one).toFixed(2))
  })
}
