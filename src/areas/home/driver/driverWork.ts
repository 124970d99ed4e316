import { CAR_STATE_NAMES, AWAY_CAR_STATES, type CarState } from '@/config/vocabulary/cars'
import type { Order } from '@/store/records/order'
import type { MixerCar } from '@/store/records/car'
import type { Waybill } from '@/store/records/waybill'
import type { Queues } from './queues'

/** The driver's current work. Truck, waybill, order and queues are loaded together, so that they are consistent. */
export interface DriverWork {
  /** Missing for a driver without a truck. */
  car?: MixerCar
  /** Whether the driver is on duty with the truck. If not, another driver may be. */
  isOnDuty: boolean
  /** The truck's state if the driver is on duty with it, otherwise `scst_offduty`. */
  state: CarState
  waybill?: Waybill
  order?: Order
  queues: Queues
}

/** The plant's settings for drivers, with their default values. */
export const DRIVER_SETTINGS = {
  /** Stage from which drivers may see the waybill; see `VISIBLE_FROM_STAGES`. */
  'app-driver-show-waybill-state': '开始运送',
  /** Whether drivers can change the state of their truck. */
  'app-set-vehicle-state': false,
  /** Whether the phone or the truck must be at the plant before the truck can be set to ready. */
  'app-set-vehicle-standby-driver-inside': false,
  'app-set-vehicle-standby-mixer-inside': false,
  /** Minimum time in seconds between production and ending the trip manually, because no truck is back sooner. */
  'app-driver-complete-task-detail-interval': 1800,
  /** State of a truck after its trip: `scst_suspended` or `scst_in`. */
  'mixer-back-auto-state': 'scst_suspended',
}
export type DriverSettings = typeof DRIVER_SETTINGS

/**
 * Stages from which the driver may see the waybill, latest first. The plant's settings select one of them.
 * `canSeeWaybill` refers to them by their index.
 */
const VISIBLE_FROM_STAGES = ['开始运送', '首盘生产完成', '开始生产', '创建']

export function canSeeWaybill({ state, waybill }: DriverWork, visibleFrom: string): boolean {
  if (!waybill) return false
  const stage = VISIBLE_FROM_STAGES.indexOf(visibleFrom)
  const { mortarProductedVolume = 0, concreteProductedVolume = 0 } = waybill
  if (state === 'scst_queuing') return stage === 3
  if (state === 'scst_loading')
    return stage >= 2 || (stage === 1 && mortarProductedVolume + concreteProductedVolume > 0)
  return AWAY_CAR_STATES.includes(state)
}

export function stateName(state: CarState): string {
  return state === 'scst_waiting' ? '工地中' : (CAR_STATE_NAMES[state] ?? state)
}
