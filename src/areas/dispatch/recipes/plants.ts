import type { Change } from '@/common/record/RecordChanges.vue'
import { RECIPE_STATE_NAMES, type RecipeState } from '@/config/vocabulary/recipes'
import type { PlantProportions, PrdTaskProportion, RecipeBody, RecipeType } from '@/store/records/recipe'
import { restoreFormat } from '@/store/requests/normalize'
import { keepTwoDecimal } from '@/util/values'

/** The kinds of mix designs, in the order in which they are shown and sent. */
export const RECIPE_TYPES: readonly RecipeType[] = ['ptp_concrete_production', 'ptp_mortar_production']

export const RECIPE_TYPE_NAMES: Readonly<Record<RecipeType, string>> = {
  ptp_concrete_production: '混凝土',
  ptp_mortar_production: '砂浆',
}

/** The mixing lines that have a mix design, sorted by their keys. */
export function plantsOf(recipes: Readonly<Record<string, PlantProportions | undefined>>): PlantProportions[] {
  return Object.entries(recipes)
    .sort(([one], [other]) => (one < other ? -1 : 1))
    .flatMap(([, plant]) => plant ?? [])
    .filter((plant) => RECIPE_TYPES.some((type) => plant[type]))
}

/**
 * What is checked and saved. Orders without mortar may have a mix design for it all the same, in which nothing stands;
 * it is only switched on and off.
 */
export function withoutEmptyMortar(plant: PlantProportions): PlantProportions {
  const { ptp_mortar_production: mortar } = plant
  return mortar?.data?.length ? plant : { ...plant, ptp_mortar_production: undefined }
}

/** For each state, by its name: what the user can do with a mix design, and the state that follows. */
const SWITCHES: Readonly<Record<string, { verb: string; state: RecipeState }>> = {
  [RECIPE_STATE_NAMES.ptps_enabled]: { verb: '停用', state: 'ptps_disabled' },
  [RECIPE_STATE_NAMES.ptps_disabled]: { verb: '启用', state: 'ptps_enabled' },
}

/** The mix designs of a line are switched on and off together; the state of its concrete decides. */
export function switchOf(plant: PlantProportions | undefined): (typeof SWITCHES)[string] | undefined {
  return SWITCHES[plant?.ptp_concrete_production?.stateName ?? '']
}

/** What a colleague has changed in a line's mix designs, since what the user has typed stands before it. */
export function designChanges(before: PlantProportions | undefined, now: PlantProportions | undefined): Change[] {
  return RECIPE_TYPES.flatMap((type) =>
    (now?.[type]?.data ?? []).flatMap(({ sid, sysMaterial, useQuantityDesign = 0 }) => {
      const known = before?.[type]?.data?.find((line) => line.sid === sid)?.useQuantityDesign ?? 0
      if (known === useQuantityDesign) return []
      const title = RECIPE_TYPE_NAMES[type] + sysMaterial.name
      return { title, now: keepTwoDecimal(useQuantityDesign), before: keepTwoDecimal(known) }
    }),
  )
}

export function recipeBody({ taskProportionSid, data = [] }: PrdTaskProportion, taskNo: string): RecipeBody {
  const lines = data.map((line) => ({
    material: line.material,
    useQuantityTheory: line.useQuantityTheory,
    useQuantityDesign: line.useQuantityDesign,
    useQuantityProduction: line.useQuantityProduction,
    containWater: line.containWater,
    containStone: line.containStone,
    useQuantityAdjustment: line.useQuantityAdjustment,
  }))
  return { taskProportionSid, taskNo, prpDetail: restoreFormat(lines, 'lab:') }
}
