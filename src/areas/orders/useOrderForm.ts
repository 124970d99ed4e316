import { shallowRef, watch } from 'vue'
import { requireSupportedState } from '@/common/form/requireSupportedState'
import { loadOrderForForm } from '@/common/orders/loadOrderForForm'
import { loadMissingPourWays } from '@/common/orders/pourWays'
import { useRecord, type ShownRecord } from '@/common/record/useRecord'
import type { Order, OrderState } from '@/store/records/order'
import { getStoredOrder } from './useCurrentOrder'

interface OrderForm {
  /** Order states that the form supports. In any other state, the screen closes. All states by default. */
  states?: readonly OrderState[]
  /** Fills the form from the order: first from the store, unless `needs` is set, and again each time it has loaded. */
  fill?: (order: Order) => void
  /** Loads other data that the form requires, such as the plant's settings. The form opens after that. */
  needs?: () => Promise<unknown>
  /** Starts with the order that the previous screen has loaded, instead of loading it again. */
  fromStore?: boolean
}

/** Loads the current order for a form that changes it or reports on it. */
export function useOrderForm({ states, fill, needs, fromStore }: OrderForm = {}): ShownRecord<{ order: Order }> {
  /** Kept outside the store, so that the form keeps its order if reloading fails. */
  const loaded = shallowRef(needs ? undefined : getStoredOrder())
  const isSupported = ({ state }: Order) => !states || states.includes(state)
  let isOpen = false
  // The summary above the form shows the pouring method.
  loadMissingPourWays()

  const record = useRecord({
    async load() {
      if (isOpen || !fromStore || !loaded.value)
        loaded.value = { order: await loadOrderForForm(isOpen, isSupported, needs) }
      else requireSupportedState(isSupported(loaded.value.order))
      isOpen = true
    },
    current: () => loaded.value,
  })

  watch(
    () => record.current?.order,
    (order) => order && fill?.(order),
    { immediate: true },
  )
  return record
}
