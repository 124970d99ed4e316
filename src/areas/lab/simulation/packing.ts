import type { BallProp, Frame } from '@/store/records/packing'

/** Settings of all simulations. Lengths are in the model's own unit. */
export const SETTINGS = { boxX: 20, boxY: 20, boxZ: 20, g: 9.8, faceDensity: 2.67 } as const

interface Readings {
  /** In kilograms, if lengths are in centimetres and densities in grams per cubic centimetre. */
  mass: number
  /** Share of air between the stones; -1 if the pile is too low to measure it. */
  voidRatio: number
}

/** Converts a list of counts for the simulation. The index in the list determines the size of the stones. */
export function ballPropsOf(ballCount: readonly number[]): BallProp[] {
  return ballCount
    .map((count, index) => ({ count, grainSize: (index + 1) / 10, ballDensity: SETTINGS.faceDensity }))
    .filter(({ count }) => count > 0)
}

export function radiiOf(ballProps: readonly BallProp[]): number[] {
  return ballProps.flatMap(({ count, grainSize }) => Array<number>(count).fill(grainSize / 2))
}

const { boxX, boxY, boxZ, faceDensity } = SETTINGS

/** Measures the stones in the box. The void ratio is measured in a layer between the bottom and the uneven top. */
export function measure(frame: Frame, radii: readonly number[]): Readings {
  const stones = stonesInBox(frame, radii)
  const volume = stones.reduce((sum, { radius }) => sum + volumeOf(radius), 0)
  const mass = (volume * faceDensity) / 1000

  const largestDiameter = 2 * radii.reduce((max, radius) => Math.max(max, radius), 0)
  const top = stones.reduce((max, { height, radius }) => Math.max(max, height + radius), 0)
  const layerBottom = largestDiameter
  const layerTop = top - largestDiameter
  if (layerTop - layerBottom < largestDiameter) return { mass, voidRatio: -1 }

  const solidVolume = stones.reduce((sum, { height, radius }) => {
    // How far the stone extends beyond the layer. Negative if it doesn't.
    const heightBelow = layerBottom - (height - radius)
    const heightAbove = height + radius - layerTop
    if (heightBelow >= 2 * radius || heightAbove >= 2 * radius) return sum
    return sum + volumeOf(radius) - capOf(radius, heightBelow) - capOf(radius, heightAbove)
  }, 0)
  return { mass, voidRatio: 1 - solidVolume / (boxX * boxZ * (layerTop - layerBottom)) }
}

/**
 * Returns the center of the space that the stones take up, which always includes the corner at 0. While the box is
 * shaken, it is centered on this point.
 */
export function boxCenterOf(frame: Frame, radii: readonly number[]): { width: number; depth: number } {
  const stones = stonesInBox(frame, radii)
  const middle = (axis: 'width' | 'depth') => {
    const min = stones.reduce((edge, stone) => Math.min(edge, stone[axis] - stone.radius), 0)
    const max = stones.reduce((edge, stone) => Math.max(edge, stone[axis] + stone.radius), 0)
    return (min + max) / 2
  }
  return { width: middle('width'), depth: middle('depth') }
}

function stonesInBox(frame: Frame, radii: readonly number[]) {
  return radii.flatMap((radius, index) => {
    const [width, depth, height] = frame[index] ?? [0, 0, 0]
    return height > 0 && height <= boxY ? [{ width, depth, height, radius }] : []
  })
}

function volumeOf(radius: number): number {
  return (4 / 3) * Math.PI * radius ** 3
}

/** Returns the volume of the cap with this height that a plane cuts off a ball. */
function capOf(radius: number, height: number): number {
  return height > 0 ? Math.PI * height ** 2 * (radius - height / 3) : 0
}
