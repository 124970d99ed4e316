import { useOrderStore } from '@/store/modules/order'
import type { Order } from '@/store/records/order'
import { leaveUnlessServed } from '../form/leaveUnlessServed'

/**
 * Loads the current order for a form, which closes unless it serves the order's state. Once it is open, with the order
 * `shown`, a state that it does not serve is left to the service: it may be the work of the user's own last try.
 */
export async function readForForm(shown: Order | undefined, serves: (order: Order) => boolean): Promise<Order> {
  const orders = useOrderStore()
  const id = orders.getOrderOID
  if (shown) {
    const { data } = await orders.readOrder({ id })
    if (!serves(data)) return shown
    orders.setOrdersInForm([data])
    return data
  }
  const { data } = await orders.fetchOrderByOID({ id })
  await leaveUnlessServed(serves(data))
  return data
}
