import { periodCondition } from '@/common/list/listSearch'
import type { ListFilter } from '@/common/list/ListPage.vue'
import { arrangeTimeFilter } from '@/common/orders/orderSearch'
import { FILTER_PROPORTION_STATES } from '@/config/vocabulary/filterOptions'
import type { SearchFilterData } from '@/store/searchData'
import type { ListQuery } from '@/store/types'

type RecipeFilter = 'state' | 'arrangeTime'

const statesWithoutRecipe = ['pts_proportioning']
const statesWithRecipe = ['pts_progressing', 'pts_opening', 'pts_suspending']
/** Condition for an enabled concrete mix design of the order. "@taskID" refers to the field of the order. */
const enabledRecipe = {
  'PrdTaskProportion.TaskSid': '@taskID',
  'PrdTaskProportion.type': 'ptp_concrete_production',
  'PrdTaskProportion.state': 'ptps_enabled',
}
const allOrders = { state: [...statesWithoutRecipe, ...statesWithRecipe] }

/** Query conditions, by the name of the filter option. */
const conditions: Readonly<Record<string, object>> = {
  全部: allOrders,
  待配比: { state: statesWithoutRecipe },
  已启用: { $and: [{ state: statesWithRecipe, 'PrdTaskProportion@EXISTS': enabledRecipe }] },
  停用中: { $and: [{ state: statesWithRecipe, 'PrdTaskProportion@NOT EXISTS': enabledRecipe }] },
}

/** Returns the query for arranged orders that have not ended, filtered by the state of their mix design. */
export function recipeQuery({ keyword, filter }: SearchFilterData<RecipeFilter>): ListQuery {
  const selected = filter.state.map(({ name }) => conditions[name] ?? allOrders)
  return {
    sort: '-arrangeTime',
    ...(keyword && { keyword }),
    filter: { $or: selected.length ? selected : [allOrders], ...periodCondition('arrangeTime', filter.arrangeTime) },
  }
}

export const RECIPE_FILTERS: readonly ListFilter<RecipeFilter>[] = [
  { field: 'state', title: '配比状态', heading: '选择配比状态', options: FILTER_PROPORTION_STATES },
  arrangeTimeFilter(),
]
