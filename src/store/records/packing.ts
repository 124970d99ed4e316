/** Stones of one size, as input for the packing simulation. */
export interface BallProp {
  count: number
  /** The diameter. */
  grainSize: number
  ballDensity: number
}

/** Coordinates along the width, the depth and the height. */
export type Position = readonly [number, number, number]
/** The positions of all stones at one moment, sorted by stone size. */
export type Frame = readonly Position[]
