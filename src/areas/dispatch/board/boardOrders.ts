import { OPEN_WAYBILL_STATES } from '@/config/vocabulary/waybills'
import type { OrderScheduleSearch } from '@/store/modules/order'
import type { Order } from '@/store/records/order'
import type { Waybill } from '@/store/records/waybill'
import type { ListQuery } from '@/store/types'

export interface BoardOrder extends Order {
  /** The order's open waybills, one for each truck. */
  waybills: Waybill[]
}

const ALL_RECORDS_QUERY = { sort: '-createTime', skip: 0, limit: 0 }

export function boardQuery({ keyword, filter, sort }: OrderScheduleSearch): ListQuery {
  return {
    ...ALL_RECORDS_QUERY,
    ...(sort && { sort }),
    ...(keyword && { keyword }),
    filter: {
      state: filter.state.length ? filter.state : ['pts_opening', 'pts_suspending'],
      ...(filter.pourWay.length && { pourWay: filter.pourWay }),
    },
  }
}

export function openWaybillsQuery(taskIDs: string[]): ListQuery {
  return { ...ALL_RECORDS_QUERY, filter: { state: [...OPEN_WAYBILL_STATES], taskID: taskIDs } }
}

export function addWaybills(orders: readonly Order[], waybills: readonly Waybill[]): BoardOrder[] {
  return orders.map((order) => ({ ...order, waybills: waybills.filter(({ taskID }) => taskID === order.taskID) }))
}

/** Filters and sorts the loaded orders. Until a new search has loaded, these are the orders of the previous one. */
export function arrangeBoard(orders: readonly BoardOrder[], search: OrderScheduleSearch): BoardOrder[] {
  const { filter, showHasWaybill } = search
  const matches = (selected: string[], value: string) => !selected.length || selected.includes(value)
  const matchingOrders = orders.filter(
    ({ state, pourWay, waybills }) =>
      matches(filter.state, state) && matches(filter.pourWay, pourWay) && (!showHasWaybill || waybills.length),
  )
  const rank = getRank(search)
  return rank ? matchingOrders.sort((one, other) => rank(other) - rank(one)) : matchingOrders
}

type Rank = (order: BoardOrder) => number

/**
 * Returns how to rank the orders, for sort options that the server does not support. The highest rank comes first. If
 * several flags are set, the first one applies.
 */
function getRank({ pumpFirst_sort, residualCA_sort, waybillsCount_sort }: OrderScheduleSearch): Rank | undefined {
  if (pumpFirst_sort) return pumpRank
  if (residualCA_sort) return ({ reportCa = 0, statisticsCa = 0 }) => reportCa - statisticsCa
  if (waybillsCount_sort) return ({ waybills }) => waybills.length
  return undefined
}

function pumpRank({ pourWay, truckMountedPumpCount }: Order): number {
  if (pourWay !== 'ptpw_pumping') return 0
  return truckMountedPumpCount ? 2 : 1
}
