export type RecipeType = 'ptp_concrete_production' | 'ptp_mortar_production'

/** One material of a mix design; quantities are in the laboratory's own unit. */
export interface ProportionLine {
  sid: string
  material: string
  /** May hold codes that the client does not know. */
  sysMaterial: { type: string; typeName: string; name: string }
  useQuantityTheory?: number
  /** What the laboratory sets; the production quantity follows from it. */
  useQuantityDesign?: number
  useQuantityAdjustment?: number
  useQuantityProduction?: number
  /** Both in percent of the design quantity. */
  containWater?: number
  containStone?: number
}

/** What one mixing line produces for an order, as concrete or as mortar. */
export interface PrdTaskProportion {
  taskProportionSid: string
  mixerName: string
  stateName?: string
  data?: ProportionLine[]
}

export type PlantProportions = { mixerName: string } & Partial<Record<RecipeType, PrdTaskProportion>>

export interface RecipeBody {
  taskProportionSid: string
  taskNo: string
  prpDetail: Omit<ProportionLine, 'sid' | 'sysMaterial'>[]
}
