import { codesOf, spanOf } from '@/common/list/listSearch'
import type { ListFilter } from '@/common/list/ListPage.vue'
import type { RoleGroupName } from '@/config/roles/roleGroups'
import { FILTER_ORDER_STATES_ALL, FILTER_PERIODS_AHEAD } from '@/config/vocabulary/filterOptions'
import { funcGetPourTypeFilterOptions_Array } from '@/common/orders/pourWays'
import type { OrderState } from '@/store/records/order'
import type { Figure, StatisticsRow } from '@/store/records/statistics'
import type { SearchFilterData } from '@/store/searchData'
import type { ListQuery } from '@/store/types'

/** Each of these role groups has a search of its own. */
export const ORDER_LIST_ROLES = ['customer', 'sale', 'scheduler', 'senior', 'material'] satisfies RoleGroupName[]
export type OrderListRole = (typeof ORDER_LIST_ROLES)[number]
type OrderFilter = 'state' | 'pourWay' | 'arrangeTime'
export type OrderSearch = SearchFilterData<OrderFilter>

/** Cancelled orders are listed only when they are asked for. */
const listed: OrderState[] = [
  'pts_signing',
  'pts_arranging',
  'pts_proportioning',
  'pts_progressing',
  'pts_opening',
  'pts_suspending',
  'pts_completed',
]

/** What the list asks for; a customer sees the orders of his current project, if he has one. */
export function orderQuery({ keyword, filter }: OrderSearch, contractID: string | undefined): ListQuery {
  const pourWay = codesOf(filter.pourWay)
  return {
    sort: '-createTime',
    gather: JSON.stringify(['scheduledCa']),
    ...(keyword && { keyword }),
    filter: {
      state: codesOf(filter.state, listed),
      ...(pourWay.length && { pourWay }),
      ...spanOf('arrangeTime', filter.arrangeTime),
      ...(contractID && { contractID }),
    },
  }
}

export function orderFilters(): ListFilter<OrderFilter>[] {
  const pourWays = funcGetPourTypeFilterOptions_Array().map(({ title, value }) => ({ name: title, value }))
  return [
    {
      field: 'state',
      title: '订单状态',
      heading: '选择订单状态',
      options: FILTER_ORDER_STATES_ALL,
      defaults: listed,
    },
    { field: 'pourWay', title: '浇筑方式', heading: '选择浇筑方式', options: pourWays },
    {
      field: 'arrangeTime',
      title: '时间选择',
      heading: '选择预约时间/计划时间/安排时间',
      options: FILTER_PERIODS_AHEAD,
      single: true,
    },
  ]
}

/** A project's month in a line. A month without orders has zeros; a figure that was not counted is left out. */
export function monthText(month: StatisticsRow | undefined): string {
  const figure = (name: Figure) => (month ? month.values?.[name]?.toFixed(0) : 0) ?? ''
  return `本月发${figure('delivery-count')}车${figure('cubic-amount')}方，签${figure('valid-cubic-amount')}方`
}

/** What the matching orders come to, in the chosen period. */
export function totalText({ filter }: OrderSearch, total: number | undefined, volume: number | string): string {
  return `${filter.arrangeTime[0]?.name ?? ''}总计${total ?? 0}单，计划${volume}方`
}
