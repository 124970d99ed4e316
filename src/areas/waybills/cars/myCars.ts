import { CAR_STATE_COLORS, CAR_STATE_NAMES } from '@/config/vocabulary/cars'
import type { CarState, MixerCar } from '@/store/records/car'

/** Returns the texts of a truck's fields. An empty text is shown as a dash. */
export function carFields(car: MixerCar): Record<string, unknown> {
  const { capacityNominal, weightEmpty, onDutyDriverName = '', onDutyDriverMobileNo = '' } = car
  return {
    ...car,
    capacityNominal: `${capacityNominal ?? 0}方`,
    weightEmpty: `${weightEmpty ?? 0}kg`,
    onDutyDriverName,
    onDutyDriverMobileNo,
  }
}

const pictures: Readonly<Record<CarState, string>> = {
  scst_in: 'standby',
  scst_suspended: 'pause',
  scst_queuing: 'queuing',
  scst_loading: 'loading',
  scst_delivering: 'delivering',
  scst_waiting: 'waiting',
  scst_unloading: 'unloading',
  scst_returning: 'returning',
  scst_maintenance: 'maintaining',
  scst_offduty: 'offduty',
  scst_disabled: 'disabled',
}

/** Names of the states in the driver's list of trucks. */
const names: Readonly<Record<CarState, string>> = {
  ...CAR_STATE_NAMES,
  scst_unloading: '卸料中',
  scst_maintenance: '维修中',
}

/** Returns the name, color and picture of the truck's state. An unknown state is shown as its code. */
export function stateOf({ state }: Pick<MixerCar, 'state'>): { name: string; tintColor?: string; picture?: string } {
  const picture = pictures[state]
  return {
    name: names[state] ?? state,
    tintColor: CAR_STATE_COLORS[state],
    picture: picture && `/imgs/svg/icon_car_${picture}.svg`,
  }
}

/**
 * Returns the trucks that a driver currently drives, in reverse order, followed by those bound to the driver. Each truck
 * appears once.
 */
export function mergeCars(bound: readonly MixerCar[], driven: readonly MixerCar[]): MixerCar[] {
  const isBound = ({ carID }: MixerCar) => bound.some((car) => car.carID === carID)
  return [...driven.filter((car) => !isBound(car)).reverse(), ...bound]
}
