import { expect, test } from 'vitest'
import type { Frame } from '@/store/records/packing'
import { ballPropsOf, boxCenterOf, measure, radiiOf } from './packing'
import { Playback } from './Playback'

const sizes = (index: number, count: number) => Object.assign(Array<number>(index + 1).fill(0), { [index]: count })

/** Balls of diameter 2 that fill the box, or some layers of it. */
const grid = (layers: number): Frame =>
  Array.from({ length: layers * 100 }, (_, index) => [
    1 + 2 * (index % 10),
    1 + 2 * (Math.floor(index / 10) % 10),
    1 + 2 * Math.floor(index / 100),
  ])

test('the index in the list determines the size of a stone', () => {
  const ballDensity = 2.67
  expect(ballPropsOf([0, 3, 0, 2])).toEqual([
    { count: 3, grainSize: 0.2, ballDensity },
    { count: 2, grainSize: 0.4, ballDensity },
  ])
})

test.each([
  ['a full box', grid(10), 11.18, 0.4764],
  ['a pile that is too low for a void ratio', grid(2), 2.24, -1],
  [
    'stones that the edge of the measured layer cuts through',
    [...grid(9).map(([x, z, y]) => [x, z, y + 1] as const), [1, 1, 19] as const],
    10.08,
    0.4764,
  ],
  ['a box without stones', [], 0, -1],
])('measures %s', (_, frame, mass, voidRatio) => {
  const readings = measure(frame, radiiOf(ballPropsOf(sizes(19, frame.length || 1))))
  expect(readings.mass).toBeCloseTo(mass, 2)
  expect(readings.voidRatio).toBeCloseTo(voidRatio, 4)
})

test('centers the box on the space between 0 and the farthest stone inside it', () => {
  const movedStones = grid(10).map(([width, depth, height]) => [width + 3, depth, height] as const)
  const stoneOutside = [90, 90, 21] as const
  expect(boxCenterOf([...movedStones, stoneOutside], Array<number>(1001).fill(1))).toEqual({ width: 11.5, depth: 10 })
})

test('plays all frames except the last, and plays them again after a replay', () => {
  const frames = [grid(1), grid(2), grid(3)]
  const playback = new Playback(frames)
  const playFrames = () => Array.from({ length: 8 }, () => playback.advance(0.016).frame).filter(Boolean)
  expect(playFrames()).toEqual(frames.slice(0, 2))
  playback.replay()
  expect(playFrames()).toEqual(frames.slice(0, 2))
  expect(playback.last).toBe(frames[2])
})
