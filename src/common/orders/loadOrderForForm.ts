import { useOrderStore } from '@/store/modules/order'
import type { Order } from '@/store/records/order'
import { requireSupportedState } from '../form/requireSupportedState'

/**
 * Loads the current order for a form, which closes unless it serves the order's state. The form opens once the answers
 * that it `needs` are there, too: nothing built in is shown or sent in place of what the plant has set. A form that
 * `isOpen` stays as it is when its order cannot be read again.
 */
export async function loadOrderForForm(
  isOpen: boolean,
  serves: (order: Order) => boolean,
  needs?: () => Promise<unknown>,
): Promise<Order> {
  const orders = useOrderStore()
  const id = orders.getOrderOID
  const [{ data }] = await Promise.all(
    isOpen ? [orders.readOrder({ id })] : [orders.fetchOrderByOID({ id }), needs?.()],
  )
  if (isOpen) orders.setOrdersInForm([data])
  requireSupportedState(serves(data))
  return data
}
