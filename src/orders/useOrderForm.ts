import { watch } from 'vue'
import { navigation } from '@/app/navigation'
import { servesState } from '@/common/form/servesState'
import { useRecord, type ShownRecord } from '@/common/record/useRecord'
import { useOrderStore } from '@/store/modules/order'
import type { Order, OrderState } from '@/store/records/order'
import { heldOrder } from './useCurrentOrder'

interface OrderForm {
  /** Order states that the form is for; in any other the screen closes. All states by default. */
  states?: readonly OrderState[]
  /** Fills the form; called with each order that arrives. */
  fill?: (order: Order) => void
  /** Begins with the order that the previous screen has loaded, instead of loading it again. */
  asLoaded?: boolean
}

/** The current order, for a form that changes it or reports on it. */
export function useOrderForm({ states, fill, asLoaded }: OrderForm = {}): ShownRecord<{ order: Order }> {
  const orders = useOrderStore()
  let isLoaded = asLoaded && heldOrder() !== undefined

  const record = useRecord({
    async load() {
      if (!isLoaded) await orders.fetchOrderByOID({ id: orders.getOrderOID })
      isLoaded = false
      const order = heldOrder()?.order
      if (order && states && !servesState(order.state, states)) navigation.goBack()
    },
    held: heldOrder,
  })

  watch(
    () => record.held?.order,
    (order) => order && fill?.(order),
    { immediate: true },
  )
  return record
}
