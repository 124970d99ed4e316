import { FILTER_PERIODS_AHEAD, type FilterOptions } from '@/config/vocabulary/filterOptions'
import { LISTED_ORDER_STATES } from '@/config/vocabulary/orders'
import type { OrderState } from '@/store/records/order'
import type { SearchFilterData } from '@/store/searchData'
import type { ListQuery } from '@/store/types'
import type { ListFilter } from '../list/ListPage.vue'
import { codesOf, periodCondition } from '../list/listSearch'
import { funcGetPourTypeFilterOptions_Object } from './pourWays'

type OrderFilter = 'state' | 'pourWay' | 'arrangeTime'
export type OrderSearch = SearchFilterData<OrderFilter>

/**
 * Returns the states that a list of orders includes if the user has not selected any. Cancelled orders are hidden, except
 * from users who search for a keyword, such as the number of an order.
 */
export function getDefaultStates(keyword: string): readonly OrderState[] {
  return keyword ? [...LISTED_ORDER_STATES, 'pts_cancelled'] : LISTED_ORDER_STATES
}

/** Returns the query for a list of orders. `states` applies if the user has not selected any. */
export function orderSearchQuery({ keyword, filter }: OrderSearch, states: readonly OrderState[]): ListQuery {
  const pourWay = codesOf(filter.pourWay)
  return {
    sort: '-createTime',
    gather: JSON.stringify(['scheduledCa']),
    ...(keyword && { keyword }),
    filter: {
      state: codesOf(filter.state, states),
      ...(pourWay.length && { pourWay }),
      ...periodCondition('arrangeTime', filter.arrangeTime),
    },
  }
}

export function orderSearchFilters(stateFilter: {
  options: FilterOptions
  defaults?: readonly OrderState[]
}): ListFilter<OrderFilter>[] {
  return [
    { field: 'state', title: '订单状态', heading: '选择订单状态', ...stateFilter },
    {
      field: 'pourWay',
      title: '浇筑方式',
      heading: '选择浇筑方式',
      options: Object.values(funcGetPourTypeFilterOptions_Object()),
    },
    arrangeTimeFilter(),
  ]
}

/**
 * Filters by the arranged time of an order. If there is none yet, the server uses the planned, the approved or the booked
 * time, in this order.
 */
export function arrangeTimeFilter(options: FilterOptions = FILTER_PERIODS_AHEAD): ListFilter<'arrangeTime'> {
  return {
    field: 'arrangeTime',
    title: '时间选择',
    heading: '选择预约时间/计划时间/安排时间',
    options,
    single: true,
  }
}
