import type { Waybill } from '../plantTypes'
import { recipeLines, recipeMaterials } from '../seed/recipes'
import type { World } from '../world'

/** Removes a load's materials from the silos of its mixing line, and refills a silo before it is empty. */
export function takeMaterials(world: World, { mixerID, totalVolume }: Waybill): void {
  for (const [material, , kilograms] of recipeLines.ptp_concrete_production) {
    const silo = world.stock.rows.find(
      (one) => one.mixerID === mixerID && one.sysMaterial.materialTypeName === recipeMaterials[material]?.typeName,
    )
    if (!silo) continue
    silo.presentQuantity -= Math.round(kilograms * totalVolume)
    if (silo.presentQuantity < silo.maxQuantity * 0.1) silo.presentQuantity = silo.maxQuantity * 0.9
  }
}
