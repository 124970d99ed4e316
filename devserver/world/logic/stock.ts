import type { Waybill } from '../plantTypes'
import { recipeLines, recipeMaterials } from '../seed/recipes'
import type { World } from '../world'

/** Removes a load's materials from the stores of its mixing line, and refills a store before it is empty. */
export function takeMaterials(world: World, { mixerID, totalVolume }: Waybill): void {
  for (const [material, , kilograms] of recipeLines.ptp_concrete_production) {
    const store = world.stock.rows.find(
      (one) => one.mixerID === mixerID && one.sysMaterial.materialTypeName === recipeMaterials[material]?.typeName,
    )
    if (!store) continue
    store.presentQuantity -= Math.round(kilograms * totalVolume)
    if (store.presentQuantity < store.maxQuantity * 0.1) store.presentQuantity = store.maxQuantity * 0.9
  }
}
