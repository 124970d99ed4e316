import { useOrderStore } from '@/store/modules/order'
import type { Order } from '@/store/records/order'
import { requireSupportedState } from '../form/requireSupportedState'

/**
 * Loads the current order for a form. Closes the form if it does not support the order's state.
 *
 * A new form opens only after `needs` has resolved, so that defaults never replace the plant's settings. If the form
 * is already open (`isOpen`), only the order is reloaded, and the form stays as it is if that fails.
 */
export async function loadOrderForForm(
  isOpen: boolean,
  isSupported: (order: Order) => boolean,
  needs?: () => Promise<unknown>,
): Promise<Order> {
  const orders = useOrderStore()
  const id = orders.getOrderOID
  const [{ data }] = await Promise.all(
    isOpen ? [orders.readOrder({ id })] : [orders.fetchOrderByOID({ id }), needs?.()],
  )
  if (isOpen) orders.setOrdersInForm([data])
  requireSupportedState(isSupported(data))
  return data
}
