import { expect, test } from 'vitest'
import type { Frame } from '@/store/records/packing'
import { ballPropsOf, centreOf, measure, radiiOf } from './packing'
import { Playback } from './Playback'

const sizes = (at: number, count: number) => Object.assign(Array<number>(at + 1).fill(0), { [at]: count })

/** Balls of diameter 2 that fill the box, or some layers of it. */
const grid = (layers: number): Frame =>
  Array.from({ length: layers * 100 }, (_, at) => [
    1 + 2 * (at % 10),
    1 + 2 * (Math.floor(at / 10) % 10),
    1 + 2 * Math.floor(at / 100),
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
  ['a pile that is too low', grid(2), 2.24, -1],
  [
    'layers cut through the middle',
    [...grid(9).map(([x, z, y]) => [x, z, y + 1] as const), [1, 1, 19] as const],
    10.08,
    0.4764,
  ],
  ['stones that have not come yet', [], 0, -1],
])('measures %s', (_, frame, mass, voidRatio) => {
  const read = measure(frame, radiiOf(ballPropsOf(sizes(19, frame.length || 1))))
  expect(read.mass).toBeCloseTo(mass, 2)
  expect(read.voidRatio).toBeCloseTo(voidRatio, 4)
})

test('centers the box on the stones inside it', () => {
  const moved = grid(10).map(([width, depth, height]) => [width + 3, depth, height] as const)
  const away = [90, 90, 21] as const
  expect(centreOf([...moved, away], Array<number>(1001).fill(1))).toEqual({ width: 11.5, depth: 10 })
})

test('plays all frames except the last, and again after a replay', () => {
  const frames = [grid(1), grid(2), grid(3)]
  const playback = new Playback(frames)
  const shown = () => Array.from({ length: 8 }, () => playback.pass(0.016).frame).filter(Boolean)
  expect(shown()).toEqual(frames.slice(0, 2))
  playback.replay()
  expect(shown()).toEqual(frames.slice(0, 2))
  expect(playback.last).toBe(frames[2])
})
