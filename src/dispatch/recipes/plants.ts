import { RECIPE_STATE_NAMES } from '@/config/vocabulary/otherRecords'
import type { PlantProportions, PrdTaskProportion, RecipeBody, RecipeState, RecipeType } from '@/store/records/recipe'

/** In the order in which they are shown and sent. */
export const RECIPE_TYPES: readonly RecipeType[] = ['ptp_concrete_production', 'ptp_mortar_production']

/** The plant lines that have a mix design, in the order of their keys. */
export function plantsOf(recipes: Readonly<Record<string, PlantProportions | undefined>>): PlantProportions[] {
  return Object.entries(recipes)
    .sort(([one], [other]) => (one < other ? -1 : 1))
    .flatMap(([, plant]) => plant ?? [])
    .filter((plant) => RECIPE_TYPES.some((type) => plant[type]))
}

/** By the name of its state: what can be done with a mix design, and the state after that. */
const SWITCHES: Readonly<Record<string, { verb: string; state: RecipeState }>> = {
  [RECIPE_STATE_NAMES.ptps_enabled]: { verb: '停用', state: 'ptps_disabled' },
  [RECIPE_STATE_NAMES.ptps_disabled]: { verb: '启用', state: 'ptps_enabled' },
}

/** A line's mix designs are switched together, by the state of its concrete. */
export function switchOf(plant: PlantProportions | undefined): (typeof SWITCHES)[string] | undefined {
  return SWITCHES[plant?.ptp_concrete_production?.stateName ?? '']
}

export function recipeBody({ taskProportionSid, data = [] }: PrdTaskProportion, taskNo: string): RecipeBody {
  const prpDetail = data.map((line) => ({
    material: line.material,
    useQuantityTheory: line.useQuantityTheory,
    useQuantityDesign: line.useQuantityDesign,
    useQuantityProduction: line.useQuantityProduction,
    containWater: line.containWater,
    containStone: line.containStone,
    useQuantityAdjustment: line.useQuantityAdjustment,
  }))
  return { taskProportionSid, taskNo, prpDetail }
}
