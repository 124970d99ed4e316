import { expect, test } from 'vitest'
import { distanceBetween, distanceToLine, gcj02ToWgs84, wgs84ToGcj02 } from './coordinates'

test("converts a point in China to the map's system and back", () => {
  expect(wgs84ToGcj02('116.397128', '39.916527')).toEqual({ latitude: '39.917931', longitude: '116.403372' })
  expect(gcj02ToWgs84(116.403372, 39.917931)).toEqual({ latitude: '39.916527', longitude: '116.397128' })
})

test("converts points on China's border, but none outside", () => {
  expect(wgs84ToGcj02(2.35, 48.85)).toEqual({ latitude: 48.85, longitude: 2.35 })
  expect(wgs84ToGcj02(72.004, 40).longitude).not.toBe(72.004)
})

test('returns distances in metres', () => {
  const from = { latitude: '30', longitude: 120 }
  expect(distanceBetween(from, from)).toBe(0)
  expect(distanceBetween(from, { latitude: 31, longitude: 120 })).toBeCloseTo(111319.5, 0)
  expect(distanceBetween(from, { latitude: 30, longitude: '120.01' })).toBeCloseTo(964.1, 0)
})

test('returns the distance to the nearest place on a line, which may be one of its ends', () => {
  const line: [number, number][] = [
    [120, 30],
    [120.01, 30],
    [120.01, 30.01],
  ]
  expect(distanceToLine([120.005, 30.001], line)).toBeCloseTo(111.3, 0)
  expect(distanceToLine([120.01, 30.02], line)).toBeCloseTo(1113.2, 0)
  expect(distanceToLine([120.01, 30.005], line)).toBeCloseTo(0, 3)
})
