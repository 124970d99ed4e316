import { expect, it } from 'vitest'
import type { MixerCar } from '@/store/records/car'
import type { Point } from '@/util/coordinates'
import { fleetTrucks } from './fleetTrucks'
import { isOffRoute } from '@/common/map/offRoute'
import { estimateRemainingTrip, getRemainingTrip } from './remainingTrip'

const METRES_PER_DEGREE = 111_319.49

it('returns the remaining distance and time, and dashes for unknown values', () => {
  const estimate = (metres: number, speed?: number) =>
    estimateRemainingTrip([120, 30], [120, 30 + metres / METRES_PER_DEGREE], speed)
  expect(estimate(12_345, 45)).toEqual({ distance: 12.3, minutes: 16 })
  expect(estimate(12_345, 0)).toEqual({ distance: 12.3, minutes: '--' })
  expect(estimate(0, 45)).toMatchObject({ distance: '--' })
  expect(getRemainingTrip({ taskDetailCompute: { distanceLeft: 3.456, estimatedArrivalTime: 7 } })).toEqual({
    distance: 3.46,
    minutes: 7,
  })
  expect(getRemainingTrip({})).toEqual({ distance: '--', minutes: '--' })
})

it('detects that a truck has left its route, except near the ends or if the route does not follow roads', () => {
  const points: Point[] = [
    [120, 30],
    [120, 30.1],
  ]
  const road = { points, onRoads: true }
  expect(isOffRoute([120.001, 30.05], road)).toBe(true)
  expect(isOffRoute([120.0004, 30.05], road)).toBe(false)
  expect(isOffRoute([120.005, 30.005], road)).toBe(false)
  expect(isOffRoute([120.001, 30.05], { ...road, onRoads: false })).toBe(false)
  expect(isOffRoute([120.001, 30.05], null)).toBe(false)
})

it('sorts vehicles by number, and shows only those with a known position on the map', () => {
  const car = (code: string, fields: Partial<MixerCar>) => ({ carID: code, code, ...fields }) as MixerCar
  const position = { lon: 120.2, lat: 30.2 }
  const mixers = [
    car('B1', { ...position, state: 'scst_returning' }),
    car('A9', { ...position, state: 'scst_delivering' }),
    car('A10', { lon: 0, lat: 0, state: 'scst_in' }),
  ]
  const trucks = fleetTrucks(mixers, [car('P1', { ...position, state: 'scst_in' })])
  expect(trucks.map(({ code, mapTruck }) => [code, mapTruck?.icon])).toEqual([
    ['A10', undefined],
    ['A9', 'mixer'],
    ['B1', 'mixerReturning'],
    ['P1', 'pump'],
  ])
})
