/** States of an order's mix designs. */
export const RECIPE_STATE_NAMES = { ptps_enabled: '已启用', ptps_disabled: '未启用' } as const

export type RecipeState = keyof typeof RECIPE_STATE_NAMES
