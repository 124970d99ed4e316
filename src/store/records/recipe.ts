export type RecipeType = 'ptp_concrete_production' | 'ptp_mortar_production'

/** One material of a mix design; quantities are in the laboratory's own unit. */
export interface ProportionLine {
  sid: string
  material: string
  /** May contain codes that the app doesn't know. */
  sysMaterial: { type: string; typeName: string; name: string }
  useQuantityTheory?: number
  /** Set by the laboratory. The production quantity is calculated from it. */
  useQuantityDesign?: number
  useQuantityAdjustment?: number
  useQuantityProduction?: number
  /** Water and stones that the material contains, as percentages. */
  containWater?: number
  containStone?: number
}

/** The concrete or mortar mix design of one mixing line for an order. */
export interface PrdTaskProportion {
  taskProportionSid: string
  mixerName: string
  stateName?: string
  data?: ProportionLine[]
}

/** The mix designs of one mixing line. */
export type PlantProportions = { mixerName: string } & Partial<Record<RecipeType, PrdTaskProportion>>

export interface RecipeBody {
  taskProportionSid: string
  taskNo: string
  prpDetail: Omit<ProportionLine, 'sid' | 'sysMaterial'>[]
}
