/** Volumes in cubic metres, durations in seconds, the use of the mixing lines as a fraction of 1. */
export type Figure =
  | 'estimated-cubic-amount'
  | 'manufactured-cubic-amount'
  | 'manufactured-pump-cubic-amount'
  | 'cubic-amount'
  | 'valid-cubic-amount'
  | 'return-amount'
  | 'remain-amount'
  | 'delivery-count'
  | 'scheduled-order-count'
  | 'vehicle-accumulated-frequency'
  | 'vehicle-accumulated-duration'
  | 'supply-interrupted-frequency'
  | 'supply-interrupted-duration'
  | 'plant-utilization'
  | 'done-driver-auxiliary-task-count'
  | 'done-pumpman-task-count'
  | 'done-pipeman-task-count'

/** The periods that lists of figures are made for. */
export type PeriodRange = 'today' | 'yesterday' | 'month' | 'year'

/** What the plant, a person or a project has done in a period. */
export interface StatisticsRow {
  /** The period's label; it ends in the two digits of the hour or of the month. */
  name: string
  /** When the period begins. */
  start: string
  /** Id of the person, truck or project that the figures are about. */
  objectID?: string
  values?: Partial<Record<Figure, number>>
}

/** The trips of one truck or of one driver. */
export interface VehicleStatisticsRow {
  carNo?: string
  /** Every truck that the driver drove. */
  carNos?: string[]
  /** Replaces `carNo` in rows that are grouped by truck; their `driverName` lists everybody who drove it. */
  mixer?: { carNo?: string }
  driverName?: string | string[]
  mixersSent?: number
  /** Kilometres. */
  totalDist?: number
  oilConsumption?: number | string
}

/** The stock of one material, in kilograms. */
export interface InventoryRecord {
  /** The mixing line that holds it; empty for stock that all lines share. */
  mixerID: string
  code: string
  name: string
  sysMaterial?: { materialTypeName?: string }
  presentQuantity?: number
  maxQuantity?: number
  maxQuantityWarning?: number
  minQuantityWarning?: number
}
