import { navigation } from '@/app/navigation'
import { useOrderStore } from '@/store/modules/order'
import type { Order, OrderState } from '@/store/records/order'

const STARTED_OR_CANCELLED_STATES: OrderState[] = ['pts_opening', 'pts_suspending', 'pts_completed', 'pts_cancelled']

/** Whether the supply of the order has started, or the order is cancelled. */
export function isStartedOrCancelled({ state }: Pick<Order, 'state'>): boolean {
  return STARTED_OR_CANCELLED_STATES.includes(state)
}

/** Opens the details of an order. */
export function openOrder(order: Pick<Order, 'taskID' | 'state'>): void {
  useOrderStore().setOrderOID(order)
  navigation.openRoute(isStartedOrCancelled(order) ? 'orderinfochange' : 'orderinfo')
}
