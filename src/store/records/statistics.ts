/** Volumes are in cubic metres and durations in seconds. The utilization of the mixing lines is between 0 and 1. */
export type Metric =
  /** Planned. */
  | 'estimated-cubic-amount'
  | 'manufactured-cubic-amount'
  | 'manufactured-pump-cubic-amount'
  /** Delivered. */
  | 'cubic-amount'
  /** Signed for by the site. */
  | 'valid-cubic-amount'
  | 'return-amount'
  | 'remain-amount'
  | 'delivery-count'
  | 'scheduled-order-count'
  /** How often trucks had to wait at a site, and for how long. */
  | 'vehicle-accumulated-frequency'
  | 'vehicle-accumulated-duration'
  /** How often sites had to wait for a truck, and for how long. */
  | 'supply-interrupted-frequency'
  | 'supply-interrupted-duration'
  | 'plant-utilization'
  | 'done-driver-auxiliary-task-count'
  | 'done-pumpman-task-count'
  | 'done-pipeman-task-count'

/** The periods that statistics lists can cover. */
export type PeriodRange = 'today' | 'yesterday' | 'month' | 'year'

/** Statistics of the plant, a person, a customer or a project for one period. */
export interface StatisticsRow {
  /** The period, such as "2024-05-20 14" for an hour, "2024-05-20" for a day or "2024-05" for a month. */
  name: string
  /** Start of the period. */
  start: string
  /** Id of the person, customer or project. */
  objectID?: string
  values?: Partial<Record<Metric, number>>
}

/** The trips of one truck or of one driver. */
export interface VehicleStatisticsRow {
  carNo?: string
  /** Every truck that the driver drove. */
  carNos?: string[]
  /** The truck. The fuel statistics have it instead of `carNo`. */
  mixer?: { carNo?: string }
  /** In the fuel statistics, a list of all drivers of the truck. */
  driverName?: string | string[]
  /** Number of trips: how often a mixer truck was sent to a site. */
  mixersSent?: number
  /** Kilometres. */
  totalDist?: number
  /** Litres of fuel. */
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
