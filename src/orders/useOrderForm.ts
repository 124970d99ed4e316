import { shallowRef, watch } from 'vue'
import { leaveUnlessServed } from '@/common/form/leaveUnlessServed'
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
  /** Kept outside the store, so that a form stays as it is when its order cannot be read again. */
  const held = shallowRef(heldOrder())
  let isLoaded = asLoaded && held.value !== undefined

  const record = useRecord({
    async load() {
      if (!isLoaded) held.value = { order: (await orders.fetchOrderByOID({ id: orders.getOrderOID })).data }
      isLoaded = false
      if (held.value && states) leaveUnlessServed(states.includes(held.value.order.state))
    },
    held: () => held.value,
  })

  watch(
    () => record.held?.order,
    (order) => order && fill?.(order),
    { immediate: true },
  )
  return record
}
