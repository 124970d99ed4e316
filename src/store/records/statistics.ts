type Figure =
  | 'delivery-count'
  | 'cubic-amount'
  | 'valid-cubic-amount'
  | 'done-driver-auxiliary-task-count'
  | 'done-pumpman-task-count'
  | 'done-pipeman-task-count'

/** What somebody has done in a period. */
export interface StatisticsRow {
  values: Partial<Record<Figure, number>>
}
