import type { Frame, Position } from '@/store/records/packing'

const BOX = 20
/** Width of a ground cell. The ground is a grid of heights, on which stones come to rest. */
const CELL = 0.25
const CELLS = BOX / CELL
const FRAMES = 60
const FRAME_TIME = 0.03
const TRIES = 16

/** Drops the stones into the box in random order. */
export function pour(radii: readonly number[]): Frame[] {
  const random = createRandom()
  const order = radii.map((_, at) => ({ at, turn: random() })).sort((one, other) => one.turn - other.turn)
  const turns = new Map(order.map(({ at }, turn) => [at, turn / radii.length]))
  const rest = placeStones(
    radii,
    order.map(({ at }) => at),
    () => [random() * BOX, random() * BOX],
  )
  return frames((time) =>
    rest.map(([width, depth, height], at) => [
      width,
      depth,
      Math.max(height, BOX + 2 + 30 * (turns.get(at) ?? 0) - 25 * time ** 2),
    ]),
  )
}

/** Shakes the box, so that each stone moves to a lower place nearby. */
export function shake(radii: readonly number[], from: Frame): Frame[] {
  const random = createRandom()
  const order = radii.map((_, at) => at).sort((one, other) => (from[one]?.[2] ?? 0) - (from[other]?.[2] ?? 0))
  const rest = placeStones(radii, order, (at) => {
    const [width, depth] = from[at] ?? [0, 0]
    return [width + random() - 0.5, depth + random() - 0.5]
  })
  return frames((time, done) => {
    const sway = 2 * Math.sin(time * 12) * (1 - done)
    return rest.map((to, at) => {
      const [width, depth, height] = to.map((end, axis) => end * done + (from[at]?.[axis] ?? end) * (1 - done))
      return [(width ?? 0) + sway, depth ?? 0, height ?? 0]
    })
  })
}

function frames(at: (time: number, done: number) => Frame): Frame[] {
  return Array.from({ length: FRAMES }, (_, index) =>
    at(index * FRAME_TIME, Math.min(index / (FRAMES - 2), 1)).map(
      (position) => position.map((value) => Math.round(value * 100) / 100) as unknown as Position,
    ),
  )
}

/** Puts each stone in turn at the lowest of a few random places. */
function placeStones(
  radii: readonly number[],
  order: readonly number[],
  spot: (at: number) => [number, number],
): Frame {
  const ground = new Float32Array(CELLS * CELLS)
  const rest: Position[] = radii.map(() => [0, 0, 0])
  for (const at of order) {
    const radius = radii[at] ?? 0
    const inside = (value: number) => Math.min(Math.max(value, radius), BOX - radius)
    const places = Array.from({ length: TRIES }, (): Position => {
      const [width, depth] = spot(at).map(inside) as [number, number]
      const height = getCellsBelow(width, depth, radius).reduce((most, { cell, bulge }) => {
        return Math.max(most, (ground[cell] ?? 0) + bulge)
      }, radius)
      return [width, depth, height]
    })
    const place = places.reduce((lowest, one) => (one[2] < lowest[2] ? one : lowest))
    rest[at] = place
    for (const { cell, bulge } of getCellsBelow(place[0], place[1], radius)) ground[cell] = place[2] + bulge
  }
  return rest
}

/** Returns the cells below a stone, and how far the stone reaches below its centre at each. */
function getCellsBelow(width: number, depth: number, radius: number): { cell: number; bulge: number }[] {
  const first = (value: number) => Math.max(Math.floor((value - radius) / CELL), 0)
  const last = (value: number) => Math.min(Math.floor((value + radius) / CELL), CELLS - 1)
  const found = []
  for (let x = first(width); x <= last(width); x += 1) {
    for (let z = first(depth); z <= last(depth); z += 1) {
      const away = ((x + 0.5) * CELL - width) ** 2 + ((z + 0.5) * CELL - depth) ** 2
      if (away < radius ** 2) found.push({ cell: x * CELLS + z, bulge: Math.sqrt(radius ** 2 - away) })
    }
  }
  return found
}

/** Returns a random number generator that repeats the same numbers on each run. */
function createRandom(): () => number {
  let seed = 7
  return () => (seed = (seed * 16_807) % 2_147_483_647) / 2_147_483_647
}
