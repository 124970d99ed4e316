import { RECIPE_STATE_NAMES } from '@/config/vocabulary/recipes'
import type { PlantProportions } from '@/store/records/recipe'
import { text, type Route } from '../route'
import { recipesOf, saveRecipe, setRecipeState } from '../world/logic/recipes'
import { requireRecord } from './plantRecords'
import { pqeService } from './pqe'
import { transition } from './recordRoutes'

/** The mix designs of orders, and how far the production may deviate from them. */
export const recipes: Route[] = [
  pqeService('PQE_QUERY_PRD_TASK_PRP_DETAIL_URL', (call) => {
    const order = requireRecord(call, call.world.orders, { id: text(call.body.taskSid) })
    const mixingLines: Record<string, PlantProportions> = {}
    for (const { mixerID, type, state, ...recipe } of recipesOf(call.world, order.taskID)) {
      const mixingLine = (mixingLines[mixerID] ??= { mixerName: recipe.mixerName })
      mixingLine[type] = { ...recipe, stateName: RECIPE_STATE_NAMES[state] }
    }
    return mixingLines
  }),
  transition('PQE_SAVE_PRD_TASK_PRP_URL', 'recipes', ({ body }, recipe) => saveRecipe(recipe, body)),
  transition('PQE_MODIFY_PRD_TASK_PRP_STATE_URL', 'recipes', ({ world, body }, recipe) =>
    setRecipeState(world, recipe, body.state),
  ),
  pqeService('PQE_GET_CONTENT_SYS_CODE_URL', ({ world, body }) => {
    const codes: unknown[] = Array.isArray(body.codes) ? body.codes : []
    return world.codes.rows.filter(({ code }) => codes.includes(code)).map(({ code, content }) => ({ code, content }))
  }),
]
