import { RECIPE_STATE_NAMES } from '@/config/vocabulary/otherRecords'
import type { PlantProportions } from '@/store/records/recipe'
import { text, type Route, type SignedInCall } from '../route'
import { recipesOf, saveRecipe, setRecipeState } from '../world/moves/recipes'
import type { Recipe } from '../world/plantTypes'
import { found } from './plantRecords'
import { pqeService } from './pqe'

/** The mix designs of orders, and how far production may be from them. */
export const recipes: Route[] = [
  pqeService('PQE_QUERY_PRD_TASK_PRP_DETAIL_URL', (call) => {
    const order = found(call, call.world.orders, { id: text(call.body.taskSid) })
    const plants: Record<string, PlantProportions> = {}
    for (const { mixerID, type, state, ...recipe } of recipesOf(call.world, order.taskID)) {
      const plant = (plants[mixerID] ??= { mixerName: recipe.mixerName })
      plant[type] = { ...recipe, stateName: RECIPE_STATE_NAMES[state] }
    }
    return plants
  }),
  pqeService('PQE_SAVE_PRD_TASK_PRP_URL', (call) => {
    saveRecipe(recipeOf(call, call.body.taskProportionSid), call.body)
    return undefined
  }),
  pqeService('PQE_MODIFY_PRD_TASK_PRP_STATE_URL', (call) => {
    setRecipeState(call.world, recipeOf(call, call.body.sid), call.body.state)
    return undefined
  }),
  pqeService('PQE_GET_CONTENT_SYS_CODE_URL', ({ world, body }) => {
    const codes: unknown[] = Array.isArray(body.codes) ? body.codes : []
    return world.codes.rows.filter(({ code }) => codes.includes(code)).map(({ code, content }) => ({ code, content }))
  }),
]

function recipeOf(call: SignedInCall, id: unknown): Recipe {
  return found(call, call.world.recipes, { id: text(id), refusal: '配比不存在' })
}
