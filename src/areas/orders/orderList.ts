import { codesOf, getStoredSearch } from '@/common/list/listSearch'
import { getDefaultStates, orderSearchFilters, orderSearchQuery, type OrderSearch } from '@/common/orders/orderSearch'
import type { RoleGroupName } from '@/config/roles/roleGroups'
import { FILTER_ORDER_STATES_ALL } from '@/config/vocabulary/filterOptions'
import { useLoginStore } from '@/store/modules/login'
import { useOrderStore } from '@/store/modules/order'
import type { OrderSequenceBody } from '@/store/records/order'
import type { Metric, StatisticsRow } from '@/store/records/statistics'
import type { SavedOption } from '@/store/searchData'
import type { ListQuery } from '@/store/types'
import { readDate } from '@/util/dateUtil'
import { convertFilterDate } from '@/util/filterSpans'

const LIST_ROLES = ['customer', 'sale', 'scheduler', 'senior', 'material'] satisfies RoleGroupName[]

/** Returns the user's role group if it has its own stored search. All others use the search of `senior`. */
export function getListRole(): (typeof LIST_ROLES)[number] {
  const group = useLoginStore().getUserRoleGroup?.name
  return LIST_ROLES.find((name) => name === group) ?? 'senior'
}

/** Returns access to the keyword and the filters of the user's order list. */
export function getOrderSearch() {
  const orders = useOrderStore()
  return getStoredSearch(() => orders.getOrderSearchData, orders.setOrderSearchData, getListRole())
}

/** Returns the search without its keyword and filters that would hide one of these new orders. */
export function showNewOrders(
  { keyword, filter: { state, pourWay, arrangeTime } }: OrderSearch,
  { tasks = [], etCustomerBegin = '' }: OrderSequenceBody,
  projectName = '',
): OrderSearch {
  const keepIfIncluded = (choice: SavedOption[], code = '') => (codesOf(choice, [code]).includes(code) ? choice : [])
  const hasKeyword = tasks.every(({ constructionSite = '' }) =>
    [projectName, constructionSite].some((text) => text.includes(keyword)),
  )
  const begin = readDate(etCustomerBegin)
  const [from, to] = convertFilterDate(arrangeTime[0])
  const isOutsidePeriod = from !== undefined && (begin.isBefore(from) || begin.isAfter(to))
  return {
    keyword: hasKeyword ? keyword : '',
    filter: {
      state: keepIfIncluded(state, 'pts_signing'),
      // All orders of a pour have the same pouring method.
      pourWay: keepIfIncluded(pourWay, tasks[0]?.pourWay),
      arrangeTime: isOutsidePeriod ? [] : arrangeTime,
    },
  }
}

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
