import type { StatisticsRow } from '@/store/records/statistics'

/** Puts rows where they belong on a chart's axis: a period without a row leaves its place empty. */
export function placeRows(
  rows: readonly StatisticsRow[],
  count: number,
  placeOf: (row: StatisticsRow) => number,
): StatisticsRow[][] {
  return Array.from({ length: count }, (_, at) => rows.filter((row) => placeOf(row) === at))
}

/** The hour of an hourly row, from 0, or the month of a monthly one, from 1. */
export function hourOrMonth({ name }: StatisticsRow): number {
  return Number(name.slice(-2))
}
