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
    return serves(data) ? data : shown
  }
  const { data } = await orders.fetchOrderByOID({ id })
  leaveUnlessServed(serves(data))
  return data
}
