/** States of the mix designs that an order is produced with. */
export const RECIPE_STATE_NAMES = { ptps_enabled: '已启用', ptps_disabled: '未启用' } as const

export type RecipeState = keyof typeof RECIPE_STATE_NAMES
