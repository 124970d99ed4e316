import { shallowRef, watch } from 'vue'
import { requireSupportedState } from '@/common/form/requireSupportedState'
import { useRecord, type ShownRecord } from '@/common/record/useRecord'
import type { WaybillState } from '@/store/records/waybill'
import { getUnconfirmedCreates } from '@/store/requests/outcome'
import { getStoredWaybill, readWaybill, type WaybillAndOrder } from '../useCurrentWaybill'

interface WaybillForm {
  /** The load that the previous screen handed over, to begin with; by default that is the chosen one of the store. */
  given?: WaybillAndOrder
  /** Loads the waybill again, though the previous screen has done so. */
  anew?: boolean
  /** States in which the form opens; what is begun then stays, wherever the truck goes. All states by default. */
  states?: readonly WaybillState[]
  /** Fills the form; called with each load that arrives. */
  fill?: (load: WaybillAndOrder) => void
}

/** The chosen waybill, for a form that signs it or reports on it. */
export function useWaybillForm({ given, anew, states, fill }: WaybillForm = {}): ShownRecord<WaybillAndOrder> {
  /** Kept outside the store, so that a form stays as it is when its load cannot be read again. */
  const load = shallowRef(given ?? getStoredWaybill())
  let isLoaded = !anew && load.value !== undefined

  const record = useRecord({
    async load() {
      if (!isLoaded) load.value = await readWaybill()
      else if (load.value && states) requireSupportedState(states.includes(load.value.waybill.state))
      isLoaded = false
    },
    held: () => load.value,
  })

  watch(
    () => record.held,
    (load) => load && fill?.(load),
    { immediate: true },
  )
  return record
}

/**
 * What is known of the load's volume before somebody signs for it. Its truck moves on meanwhile, which changes nothing.
 * What has been signed for may be the user's own report that nobody has answered, about which he is asked.
 */
export function getVisibleVolumes({ waybill: { totalVolume, signVolume, returnOp } }: WaybillAndOrder) {
  return getUnconfirmedCreates().some(({ hasNoResponse }) => hasNoResponse)
    ? { totalVolume }
    : { totalVolume, signVolume, returnOp }
}
