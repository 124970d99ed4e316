import { getChanges, getRowChanges } from '@/common/record/getChanges'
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

/** Returns the mixing lines that have a mix design, sorted by their keys. */
export function mixingLinesOf(recipes: Readonly<Record<string, PlantProportions | undefined>>): PlantProportions[] {
  return Object.entries(recipes)
    .sort(([one], [other]) => (one < other ? -1 : 1))
    .flatMap(([, mixingLine]) => mixingLine ?? [])
    .filter((mixingLine) => RECIPE_TYPES.some((type) => mixingLine[type]))
}

/**
 * Removes the mortar mix design if it is empty, as in orders without mortar. An empty one is not checked or saved, but
 * it is still enabled and disabled together with the concrete mix design.
 */
export function withoutEmptyMortar(mixingLine: PlantProportions): PlantProportions {
  const { ptp_mortar_production: mortar } = mixingLine
  return mortar?.data?.length ? mixingLine : { ...mixingLine, ptp_mortar_production: undefined }
}

/** The actions that change the state of a mix design, by the name of its current state. */
const TOGGLE_ACTIONS: Readonly<Record<string, { verb: string; state: RecipeState }>> = {
  [RECIPE_STATE_NAMES.ptps_enabled]: { verb: '停用', state: 'ptps_disabled' },
  [RECIPE_STATE_NAMES.ptps_disabled]: { verb: '启用', state: 'ptps_enabled' },
}

/** Returns the action that enables or disables a mixing line's mix designs. It depends on the concrete mix design. */
export function toggleActionOf(mixingLine: PlantProportions | undefined): (typeof TOGGLE_ACTIONS)[string] | undefined {
  return TOGGLE_ACTIONS[mixingLine?.ptp_concrete_production?.stateName ?? '']
}

/** Titles of the values that the laboratory sets. The production quantities are calculated from them. */
const VALUE_TITLES = {
  useQuantityDesign: '设计用量',
  useQuantityAdjustment: '调整用量',
  containWater: '含水%',
  containStone: '含石%',
}

/** Returns what another user has changed. In the table, the user's own input may hide it. */
export function recipeChanges(before: PlantProportions | undefined, now: PlantProportions | undefined): Change[] {
  return RECIPE_TYPES.flatMap((type) => {
    const name = RECIPE_TYPE_NAMES[type]
    const [oldLines, newLines] = [before, now].map((mixingLine) =>
      mixingLine?.[type]?.data?.map((line) => ({
        ...line,
        useQuantityDesign: keepTwoDecimal(line.useQuantityDesign ?? 0),
      })),
    )
    return [
      ...getChanges({ stateName: `${name}配比` }, before?.[type], now?.[type]),
      ...getRowChanges(VALUE_TITLES, oldLines, newLines, ({ sysMaterial }) => name + sysMaterial.name),
    ]
  })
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
