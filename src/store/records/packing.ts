/** Stones of one size, as the packing simulation takes them. */
export interface BallProp {
  count: number
  /** The diameter. */
  grainSize: number
  ballDensity: number
}

/** Along the width, along the depth, and above the bottom. */
export type Position = readonly [number, number, number]
/** Where each stone is at one moment, in the order of their sizes. */
export type Frame = readonly Position[]
