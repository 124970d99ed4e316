import type { CarState } from '@/config/vocabulary/cars'

export type { CarState }

/** Start and end in Unix seconds. */
export type PauseWindow = [start: number, end: number]

/** A truck's last satellite position, in the coordinate system that was asked for. */
export interface CarPosition {
  lon: number
  lat: number
  /** Degrees from north. */
  direction?: number
  /** Kilometres an hour. */
  vec1?: number
  /** Unix seconds of the fix. */
  dateTime?: number
}

export interface GnssPosition extends CarPosition {
  /** The truck's number. */
  code?: string
  state?: string
  /** Whether the truck is within the plant's geofence; only sent when asked for. */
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
  /** "scty_outside" for a pump of the customer's own. */
  type?: string
  /** The people bound to it, separated by commas. */
  pumpManIDs?: string
  driverIDs?: string
}

/** The truck in detail; while none is shown, the required fields are empty. */
export interface CarInfo extends Partial<Omit<MixerCar, 'state'>> {
  carID: string
  state: CarState | ''
  onDutyDriverOID: string
}

/** A truck waiting at the plant; the rows come in the order of the queue. */
export interface MixerQueueEntry {
  carID: string
  createTime?: string
}
