import type { Waybill } from '@/store/records/waybill'
import { distanceBetweenPoints, type Point } from '@/util/coordinates'
import { keepOneDecimal, keepTwoDecimal } from '@/util/values'

/** Kilometres and minutes that a truck still has to drive. */
export interface RemainingTrip {
  distance: number | string
  /** Contains the time of arrival instead if the server sends that. */
  minutes: number | string
}

const UNKNOWN = '--'
export const UNKNOWN_TRIP: RemainingTrip = { distance: UNKNOWN, minutes: UNKNOWN }

export function getRemainingTrip({ taskDetailCompute }: Pick<Waybill, 'taskDetailCompute'>): RemainingTrip {
  const { distanceLeft, estimatedArrivalTime } = taskDetailCompute ?? {}
  return {
    distance: distanceLeft === undefined ? UNKNOWN : keepTwoDecimal(distanceLeft),
    minutes: estimatedArrivalTime ?? UNKNOWN,
  }
}

/** Estimates the remaining trip from the straight-line distance and the truck's current speed. */
export function estimateRemainingTrip(truck: Point, end: Point, speed = 0): RemainingTrip {
  const kilometres = distanceBetweenPoints(truck, end) / 1000
  return {
    distance: kilometres ? keepOneDecimal(kilometres) : UNKNOWN,
    minutes: speed ? Math.round((kilometres / speed) * 60) : UNKNOWN,
  }
}
