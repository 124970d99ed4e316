import { expect, test } from 'vitest'
import { bearingBetween, speedBetween } from './movement'

const start = { longitude: 0, latitude: 0 }
test.each([
  ['standing still', start, 0, 0],
  ['north', { longitude: 0, latitude: 0.001 }, 40.08, 0],
  ['east', { longitude: 0.001, latitude: 0 }, 40.08, 90],
  ['west', { longitude: -0.001, latitude: 0 }, 40.08, 270],
])('calculates speed and bearing: %s', (_way, end, speed, bearing) => {
  expect(speedBetween(start, end, 10)).toBeCloseTo(speed, 1)
  expect(bearingBetween(start, end)).toBeCloseTo(bearing)
})
