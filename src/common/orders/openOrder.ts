import { AppBus } from '@/store/appBus'
import type { Order, OrderState } from '@/store/records/order'

const planned: OrderState[] = ['pts_signing', 'pts_arranging', 'pts_proportioning', 'pts_progressing']

/** Shows an order on its own page. */
export function openOrder(order: Pick<Order, 'taskID' | 'state'>): void {
  AppBus.vm.setOrderOID(order)
  AppBus.vm.openRoute(planned.includes(order.state) ? 'orderinfo' : 'orderinfochange')
}
