import type { ListFilter } from '@/common/list/ListPage.vue'
import { codesOf, periodCondition } from '@/common/list/listSearch'
import { arrangeTimeFilter, getDefaultStates } from '@/common/orders/orderSearch'
import {
  FILTER_ORDER_STATES_ALL,
  FILTER_ORDER_STATES_FROM_PROPORTIONING,
  FILTER_PERIODS_PAST,
  FILTER_SCHEDULE_STATES,
} from '@/config/vocabulary/filterOptions'
import { ARRANGED_ORDER_STATES, type OrderState } from '@/config/vocabulary/orders'
import type { SearchFilterData } from '@/store/searchData'
import type { ListQuery } from '@/store/types'

type OrderFilter = 'state' | 'arrangeTime'
export type SiteOrderSearch = SearchFilterData<OrderFilter>

/** A list of orders that need pumps or pipes: its texts, its filters and its query. */
export interface SiteOrderList {
  keyword: string
  empty: string
  filters: (keyword: string) => ListFilter<OrderFilter>[]
  query: (search: SiteOrderSearch) => ListQuery
  /** The screen that assigns crews to an order. Without it, the list opens the order and shows the total volume. */
  assignmentRoute?: 'pumptaskarrangelist' | 'pipetaskarrangelist'
}

/** Selects the orders with fixed pumps. No order has more than 100 of them. */
const FIXED_PUMP_FILTER = { 'fixedQuantity@BETWEEN': [1, 100] }

export const PUMP_ORDERS: SiteOrderList = {
  keyword: '订单编号/工程名称',
  empty: '暂没有订单信息！',
  filters: (keyword) => [
    {
      field: 'state',
      title: '泵送订单状态',
      heading: '选择订单状态',
      options: FILTER_ORDER_STATES_ALL,
      defaults: getDefaultStates(keyword),
    },
    arrangeTimeFilter(),
  ],
  query: queryByState({ pourWay: ['ptpw_pumping'] }, getDefaultStates),
}

export const PIPE_ORDERS: SiteOrderList = {
  keyword: '订单编号/工程名称',
  empty: '暂没有订单信息！',
  filters: () => [
    {
      field: 'state',
      title: '固定泵单状态',
      heading: '选择订单状态',
      options: FILTER_ORDER_STATES_FROM_PROPORTIONING,
    },
    arrangeTimeFilter(),
  ],
  query: queryByState(
    { ...FIXED_PUMP_FILTER, pipeScheduledState: ['prdpss_scheduling', 'prdpss_scheduled'] },
    () => ARRANGED_ORDER_STATES,
  ),
}

const scheduleFilters = [
  { field: 'state', title: '安排状态', heading: '选择安排状态', options: FILTER_SCHEDULE_STATES, single: true },
  arrangeTimeFilter(FILTER_PERIODS_PAST),
] satisfies ListFilter<OrderFilter>[]

/** Some plants also schedule the customers' own pumps. Their list includes orders that need no pump of the plant. */
export function pumpSchedule(withCustomerPumps: boolean): SiteOrderList {
  return {
    keyword: '泵送订单编号',
    empty: '暂没有泵送信息！',
    filters: () => scheduleFilters,
    assignmentRoute: 'pumptaskarrangelist',
    query: queryByArrangement('pumpScheduledState', [
      { pourWay: 'ptpw_pumping' },
      // Approved orders are included as soon as the dispatcher has made a plan for them.
      { $or: [{ state: ARRANGED_ORDER_STATES }, { state: 'pts_arranging', 'unScheduled@<>': 1 }] },
      ...(withCustomerPumps ? [] : [{ $or: [FIXED_PUMP_FILTER, { 'carQuantity@BETWEEN': [1, 100] }] }]),
    ]),
  }
}

export const PIPE_SCHEDULE: SiteOrderList = {
  keyword: '订单编号/施工部位',
  empty: '暂没有接管信息！',
  filters: () => scheduleFilters,
  assignmentRoute: 'pipetaskarrangelist',
  query: queryByArrangement('pipeScheduledState', [{ state: ARRANGED_ORDER_STATES }, FIXED_PUMP_FILTER]),
}

function queryByState(
  condition: object,
  getStates: (keyword: string) => readonly OrderState[],
): SiteOrderList['query'] {
  return ({ keyword, filter }) => ({
    sort: '-createTime',
    gather: JSON.stringify(['scheduledCa']),
    ...(keyword && { keyword }),
    filter: {
      ...condition,
      state: codesOf(filter.state, getStates(keyword)),
      ...periodCondition('arrangeTime', filter.arrangeTime),
    },
  })
}

function queryByArrangement(field: string, conditions: readonly object[]): SiteOrderList['query'] {
  return ({ keyword, filter }) => {
    const [selected] = codesOf(filter.state)
    // Before the first assignment, the order's field is still empty, which also counts as "安排中".
    const state = selected === 'prdpss_scheduling' ? ['', selected] : selected
    return {
      sort: '-arrangeTime,-createTime',
      ...(keyword && { keyword }),
      filter: {
        $and: [...conditions, ...(state ? [{ [field]: state }] : [])],
        ...periodCondition('arrangeTime', filter.arrangeTime),
      },
    }
  }
}
