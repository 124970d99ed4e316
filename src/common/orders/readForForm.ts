import { useOrderStore } from '@/store/modules/order'
import type { Order } from '@/store/records/order'
import { isOwnMove } from '@/store/requests/sent'
import { leaveUnlessServed } from '../form/leaveUnlessServed'

/**
 * Loads the current order for a form, which closes unless it serves the order's state. A form that is open, with the order
 * `shown`, stays as it is when its order cannot be read again, or has moved on by the user's own last try: his next tap
 * then ends as usual.
 */
export async function readForForm(shown: Order | undefined, serves: (order: Order) => boolean): Promise<Order> {
  const orders = useOrderStore()
  const id = orders.getOrderOID
  const { data } = await (shown ? orders.readOrder({ id }) : orders.fetchOrderByOID({ id }))
  if (shown && !serves(data) && (await isOwnMove())) return shown
  if (shown) orders.setOrdersInForm([data])
  await leaveUnlessServed(serves(data))
  return data
}
