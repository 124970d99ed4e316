import { useOrderStore } from '@/store/modules/order'
import type { Order } from '@/store/records/order'
import { requireSupportedState } from '../form/requireSupportedState'

/**
 * Loads the current order for a form. Closes the form if it does not support the order's state. The form opens only
 * after everything that it `needs` has loaded, so that defaults never replace the plant's settings. If a form that
 * `isOpen` cannot reload its order, it stays as it is.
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
