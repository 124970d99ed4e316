import type { RecipeType } from '@/store/records/recipe'

/** A material with its design and production quantities, and the percentages of water and stone in it. */
type Line = readonly [material: string, design: number, production: number, water?: number, stone?: number]

/** Kilograms per cubic metre. Sand contains water and stone, so production uses more sand, but less water and stone. */
export const recipeLines: Readonly<Record<RecipeType, readonly Line[]>> = {
  ptp_concrete_production: [
    ['cement', 300, 300],
    ['flyash', 100, 100],
    ['additive', 8, 8],
    ['sand', 800, 924, 5, 10],
    ['stone', 1000, 930, 1],
    ['water', 170, 116],
  ],
  ptp_mortar_production: [
    ['cement', 450, 450],
    ['additive', 9, 9],
    ['sand', 1100, 1155, 5],
    ['water', 280, 225],
  ],
}

export const recipeMaterials: Readonly<Record<string, { type: string; typeName: string; name: string }>> = {
  cement: { type: 'smt_concrete', typeName: '水泥', name: 'P.O 42.5水泥' },
  flyash: { type: 'smt_flyash', typeName: '粉煤灰', name: 'Ⅱ级粉煤灰' },
  additive: { type: 'smt_additive', typeName: '外加剂', name: '聚羧酸减水剂' },
  sand: { type: 'smt_sand', typeName: '砂', name: '中砂' },
  stone: { type: 'smt_stone', typeName: '石', name: '5-25mm碎石' },
  water: { type: 'smt_water', typeName: '水', name: '清水' },
}
