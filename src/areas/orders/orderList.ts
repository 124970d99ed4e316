import { getDefaultStates, orderSearchFilters, orderSearchQuery, type OrderSearch } from '@/common/orders/orderSearch'
import type { RoleGroupName } from '@/config/roles/roleGroups'
import { FILTER_ORDER_STATES_ALL } from '@/config/vocabulary/filterOptions'
import type { Metric, StatisticsRow } from '@/store/records/statistics'
import type { ListQuery } from '@/store/types'

/** Role groups that have their own stored search. All others use the search of `senior`. */
export const ORDER_LIST_ROLES = ['customer', 'sale', 'scheduler', 'senior', 'material'] satisfies RoleGroupName[]

/** Returns the query for the list. Customers get the orders of their current project, if there is one. */
export function orderQuery(search: OrderSearch, contractID: string | undefined): ListQuery {
  const query = orderSearchQuery(search, getDefaultStates(search.keyword))
  return { ...query, filter: { ...query.filter, ...(contractID && { contractID }) } }
}

export const orderFilters = (keyword: string) =>
  orderSearchFilters({ options: FILTER_ORDER_STATES_ALL, defaults: getDefaultStates(keyword) })

/**
 * Summarizes a project's month in one line. Shows 0 if there is no row for the month. Values that are missing in the
 * row are left out.
 */
export function monthText(month: StatisticsRow | undefined): string {
  const getText = (name: Metric) => (month ? month.values?.[name]?.toFixed(0) : 0) ?? ''
  return `本月发${getText('delivery-count')}车${getText('cubic-amount')}方，签${getText('valid-cubic-amount')}方`
}

/** Number and volume of the matching orders, with the name of the chosen period. */
export function totalText({ filter }: OrderSearch, total: number, volume: number | string): string {
  return `${filter.arrangeTime[0]?.name ?? ''}总计${total}单，计划${volume}方`
}
