import type { Frame, Position } from '@/store/records/packing'

/** Length of each side of the box, in the same unit as the stones' radii. */
const BOX = 20
/** Width of a ground cell. The ground is a grid of heights, on which stones come to rest. */
const CELL = 0.25
const CELLS = BOX / CELL
const FRAMES = 60
/** Seconds from one frame to the next. The app plays the frames at the same speed. */
const FRAME_TIME = 0.03
const CANDIDATES_PER_STONE = 16

/** Drops the stones into the box in random order. */
export function pour(radii: readonly number[]): Frame[] {
  const random = createRandom()
  const order = radii
    .map((_, stone) => ({ stone, sortKey: random() }))
    .sort((one, other) => one.sortKey - other.sortKey)
  const startHeights = new Map(order.map(({ stone }, turn) => [stone, BOX + 2 + (30 * turn) / radii.length]))
  const finalPositions = placeStones(
    radii,
    order.map(({ stone }) => stone),
    () => [random() * BOX, random() * BOX],
  )
  return createFrames((time) =>
    finalPositions.map(([width, depth, height], stone) => [
      width,
      depth,
      // Each stone falls from above the box until it reaches its place. Later stones start higher.
      Math.max(height, (startHeights.get(stone) ?? 0) - 25 * time ** 2),
    ]),
  )
}

/** Shakes the box. Each stone moves to the lowest of some random places nearby. */
export function shake(radii: readonly number[], startFrame: Frame): Frame[] {
  const random = createRandom()
  const order = radii
    .map((_, stone) => stone)
    .sort((one, other) => (startFrame[one]?.[2] ?? 0) - (startFrame[other]?.[2] ?? 0))
  const finalPositions = placeStones(radii, order, (stone) => {
    const [width, depth] = startFrame[stone] ?? [0, 0]
    return [width + random() - 0.5, depth + random() - 0.5]
  })
  return createFrames((time, progress) => {
    const sway = 2 * Math.sin(time * 12) * (1 - progress)
    return finalPositions.map((endPosition, stone) => {
      const [width, depth, height] = endPosition.map(
        (endValue, axis) => endValue * progress + (startFrame[stone]?.[axis] ?? endValue) * (1 - progress),
      )
      return [(width ?? 0) + sway, depth ?? 0, height ?? 0]
    })
  })
}

/** Creates the frames of a movement, which ends one frame early, because the app does not play the last frame. */
function createFrames(getFrame: (time: number, progress: number) => Frame): Frame[] {
  return Array.from({ length: FRAMES }, (_, index) =>
    getFrame(index * FRAME_TIME, Math.min(index / (FRAMES - 2), 1)).map(
      (position) => position.map((value) => Math.round(value * 100) / 100) as unknown as Position,
    ),
  )
}

/** Puts each stone in turn at the lowest of some random places. Returns their positions. */
function placeStones(
  radii: readonly number[],
  order: readonly number[],
  choosePlace: (stone: number) => [number, number],
): Frame {
  const ground = new Float32Array(CELLS * CELLS)
  const finalPositions: Position[] = radii.map(() => [0, 0, 0])
  for (const stone of order) {
    const radius = radii[stone] ?? 0
    const keepInBox = (value: number) => Math.min(Math.max(value, radius), BOX - radius)
    const candidates = Array.from({ length: CANDIDATES_PER_STONE }, (): Position => {
      const [width, depth] = choosePlace(stone).map(keepInBox) as [number, number]
      const height = getCellsBelow(width, depth, radius).reduce((highest, { cell, halfHeight }) => {
        return Math.max(highest, (ground[cell] ?? 0) + halfHeight)
      }, radius)
      return [width, depth, height]
    })
    const lowest = candidates.reduce((best, candidate) => (candidate[2] < best[2] ? candidate : best))
    finalPositions[stone] = lowest
    for (const { cell, halfHeight } of getCellsBelow(lowest[0], lowest[1], radius))
      ground[cell] = lowest[2] + halfHeight
  }
  return finalPositions
}

/** Returns the cells below a stone, and half the height of the stone at each. */
function getCellsBelow(width: number, depth: number, radius: number): { cell: number; halfHeight: number }[] {
  const first = (value: number) => Math.max(Math.floor((value - radius) / CELL), 0)
  const last = (value: number) => Math.min(Math.floor((value + radius) / CELL), CELLS - 1)
  const cells = []
  for (let x = first(width); x <= last(width); x += 1) {
    for (let z = first(depth); z <= last(depth); z += 1) {
      const squaredDistance = ((x + 0.5) * CELL - width) ** 2 + ((z + 0.5) * CELL - depth) ** 2
      if (squaredDistance < radius ** 2)
        cells.push({ cell: x * CELLS + z, halfHeight: Math.sqrt(radius ** 2 - squaredDistance) })
    }
  }
  return cells
}

/** Returns a random number generator that repeats the same numbers on each run. */
function createRandom(): () => number {
  let seed = 7
  return () => (seed = (seed * 16_807) % 2_147_483_647) / 2_147_483_647
}
