import { expect, test } from 'vitest'
import { bearingBetween, speedBetween } from './movement'

const start = { longitude: 0, latitude: 0 }
test.each([
  ['at rest', start, 0, 0],
  ['moving north', { longitude: 0, latitude: 0.001 }, 40.08, 0],
  ['moving east', { longitude: 0.001, latitude: 0 }, 40.08, 90],
  ['moving west', { longitude: -0.001, latitude: 0 }, 40.08, 270],
])('calculates the speed and the direction of a phone %s', (_, end, speed, bearing) => {
  expect(speedBetween(start, end, 10)).toBeCloseTo(speed, 1)
  expect(bearingBetween(start, end)).toBeCloseTo(bearing)
})
