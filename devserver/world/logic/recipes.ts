import type { ProportionLine, RecipeType } from '@/store/records/recipe'
import type { Fields } from '../../query'
import { GatewayError } from '../../route'
import type { Order, Recipe } from '../plantTypes'
import { recipeLines, recipeMaterials } from '../seed/recipes'
import type { MixingLine } from '../types'
import type { World } from '../world'
import { requestSiteConfirmation } from './notices'
import { requireState } from './orders'
import { rowsOf } from './values'

const DESIGN_MINUTES = 5

/** Returns whether the laboratory has had time to create the mix designs of an arranged order. */
export function isDesigned(world: World, { state, updateTime }: Order): boolean {
  return (
    state === 'pts_proportioning' && Date.parse(updateTime) + DESIGN_MINUTES * 60_000 <= world.clock.now().getTime()
  )
}

/**
 * Creates and enables the mix designs of an order, as the laboratory's own software does. An order without mixing lines
 * gets them for the first line of the plant.
 */
export function releaseRecipes(world: World, order: Order): void {
  requireState(order, ['pts_proportioning'])
  const types: RecipeType[] = ['ptp_concrete_production']
  if (order.pourWay === 'ptpw_pumping') types.push('ptp_mortar_production')
  const ownLines = (order.prdTaskMixer ?? []).flatMap(({ mixerID }) => world.mixingLines.find(mixerID) ?? [])
  const [firstLine] = world.mixingLines.rows.filter(({ tid }) => tid === order.tid)
  for (const mixingLine of ownLines.length || !firstLine ? ownLines : [firstLine]) {
    for (const type of types) setRecipeState(world, getOrCreateRecipe(world, order, mixingLine, type), 'ptps_enabled')
  }
}

/** Creates a mix design, or reuses the one from an earlier arrangement of the order. */
function getOrCreateRecipe(
  world: World,
  { taskID, tid }: Order,
  { mixerID, name }: MixingLine,
  type: RecipeType,
): Recipe {
  const existing = recipesOf(world, taskID).find((recipe) => recipe.mixerID === mixerID && recipe.type === type)
  if (existing) return existing
  const taskProportionSid = world.recipes.newID()
  const data = recipeLines[type].map(
    ([material, design, production, containWater = 0, containStone = 0], index): ProportionLine => ({
      sid: `${taskProportionSid}-${index + 1}`,
      material,
      sysMaterial: recipeMaterials[material] ?? { type: '', typeName: '', name: material },
      useQuantityTheory: design,
      useQuantityDesign: design,
      useQuantityAdjustment: 0,
      useQuantityProduction: production,
      containWater,
      containStone,
    }),
  )
  const state = 'ptps_disabled'
  return world.recipes.add({ taskProportionSid, tid, taskID, mixerID, mixerName: name, type, state, data })
}

/** Enables or disables a mix design. When the one for the concrete is enabled, the supply can start. */
export function setRecipeState(world: World, recipe: Recipe, state: unknown): void {
  if (state !== 'ptps_enabled' && state !== 'ptps_disabled') throw new GatewayError('配比状态错误')
  recipe.state = state
  const order = world.orders.find(recipe.taskID)
  if (!order) return
  order.prdTaskProportion = recipesOf(world, order.taskID).map(({ type, state }) => ({ type, state }))
  order.updateTime = world.clock.text()
  const isReady = recipe.type === 'ptp_concrete_production' && state === 'ptps_enabled'
  if (!isReady || order.state !== 'pts_proportioning') return
  order.state = 'pts_progressing'
  requestSiteConfirmation(world, order)
}

/** Changes a mix design. Throws if it is enabled, because the plant may be producing with it. */
export function saveRecipe(recipe: Recipe, { prpDetail }: Fields): void {
  if (recipe.state === 'ptps_enabled') throw new GatewayError('配比已启用，不能修改')
  const lines = rowsOf(prpDetail)
  if (lines.length !== recipe.data.length) throw new GatewayError('配比信息不完整')
  recipe.data.forEach((line, index) => Object.assign(line, lines[index]))
}

export function recipesOf(world: World, taskID: string): Recipe[] {
  return world.recipes.rows.filter((recipe) => recipe.taskID === taskID)
}
