import { useOrderStore } from '@/store/modules/order'
import type { Order } from '@/store/records/order'
import { leaveUnlessServed } from '../form/leaveUnlessServed'

/**
 * Loads the current order for a form, which closes unless it serves the order's state. A form that `isOpen` stays as it
 * is when its order cannot be read again.
 */
export async function readForForm(isOpen: boolean, serves: (order: Order) => boolean): Promise<Order> {
  const orders = useOrderStore()
  const id = orders.getOrderOID
  const { data } = await (isOpen ? orders.readOrder({ id }) : orders.fetchOrderByOID({ id }))
  if (isOpen) orders.setOrdersInForm([data])
  leaveUnlessServed(serves(data))
  return data
}
