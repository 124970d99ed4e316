import { navigation } from '@/app/navigation'
import { useOrderStore } from '@/store/modules/order'
import type { Order, OrderState } from '@/store/records/order'

const sinceOpening: OrderState[] = ['pts_opening', 'pts_suspending', 'pts_completed', 'pts_cancelled']

export function isOpened({ state }: Pick<Order, 'state'>): boolean {
  return sinceOpening.includes(state)
}

/** Opens an order's own page. */
export function openOrder(order: Pick<Order, 'taskID' | 'state'>): void {
  useOrderStore().setOrderOID(order)
  navigation.openRoute(isOpened(order) ? 'orderinfochange' : 'orderinfo')
}
