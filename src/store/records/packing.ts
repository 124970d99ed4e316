/** Stones of one size, as the packing simulation takes them. */
export interface BallProp {
  count: number
  /** The diameter. */
  grainSize: number
  ballDensity: number
}

/** Distances along the width, along the depth, and above the bottom. */
export type Position = readonly [number, number, number]
/** The positions of all stones at one moment, in the order of their sizes. */
export type Frame = readonly Position[]
