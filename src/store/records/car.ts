import type { CarState } from '@/config/vocabulary/cars'

export type { CarState }

/** Start and planned end of a truck's pause, in Unix seconds. */
export type PauseWindow = [start: number, end: number]

/** A truck's last satellite position, in the requested coordinate system. */
export interface CarPosition {
  lon: number
  lat: number
  /** Degrees from north. */
  direction?: number
  /** Kilometres per hour. */
  vec1?: number
  /** Unix seconds of the fix. */
  dateTime?: number
}

export interface GnssPosition extends CarPosition {
  /** The truck's number. */
  code?: string
  state?: string
  /** True if the truck is within the plant's geofence. Only sent if the request contains `gfcheck`. */
  insideBaseGeoFence?: boolean
}

export interface MixerCar extends Partial<CarPosition> {
  carID: string
  /** Fleet number. */
  code: string
  plateNumber?: string
  species?: string
  state: CarState
  /** Cubic metres. */
  capacityNominal?: number
  /** Kilograms. */
  weightEmpty?: number
  onDutyDriverOID?: string
  onDutyDriverName?: string
  onDutyDriverMobileNo?: string
  /** Cubic metres of concrete left on the truck. */
  surplusAmount?: number
  pause?: PauseWindow
  lastTaskDetailID?: string
}

export interface PumpCar extends MixerCar {
  /** "scpt_auto_pump" for a truck-mounted pump; any other is a fixed one. */
  pumpType?: string
  /** "scty_outside" for a pump that belongs to the customer. */
  type?: string
  /** Ids of the people assigned to it, separated by commas. */
  pumpManIDs?: string
  driverIDs?: string
}

/** The truck shown in detail. If there is none, the required fields are empty. */
export interface CarInfo extends Partial<Omit<MixerCar, 'state'>> {
  carID: string
  state: CarState | ''
  onDutyDriverOID: string
}

/** A truck waiting at the plant. The server returns the trucks in queue order. */
export interface MixerQueueEntry {
  carID: string
  createTime?: string
}
