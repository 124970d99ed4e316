import type { StatisticsRow } from '@/store/records/statistics'

/** Groups rows by their position on a chart's axis. Positions without rows get an empty group. */
export function groupRowsByPosition(
  rows: readonly StatisticsRow[],
  count: number,
  positionOf: (row: StatisticsRow) => number,
): StatisticsRow[][] {
  return Array.from({ length: count }, (_, position) => rows.filter((row) => positionOf(row) === position))
}

/** Returns the hour of an hourly row, from 0, or the month of a monthly one, from 1. */
export function hourOrMonth({ name }: StatisticsRow): number {
  return Number(name.slice(-2))
}
