import { shallowRef, watch } from 'vue'
import { requireSupportedState } from '@/common/form/requireSupportedState'
import { useRecord, type ShownRecord } from '@/common/record/useRecord'
import type { WaybillState } from '@/store/records/waybill'
import { getUnconfirmedCreates } from '@/store/requests/createRequests'
import { getStoredWaybill, readWaybill, type WaybillAndOrder } from '../useCurrentWaybill'

interface WaybillForm {
  /** The load passed on by the previous screen. By default, the selected one from the store. */
  given?: WaybillAndOrder
  /** Reloads the waybill even if the previous screen has just loaded it. */
  anew?: boolean
  /** States in which the form can be opened; all by default. An open form stays open when the state changes. */
  states?: readonly WaybillState[]
  /** Fills in the form. Called each time the load arrives. */
  fill?: (load: WaybillAndOrder) => void
}

/** Loads the selected waybill for a form that signs for it or reports a problem. */
export function useWaybillForm({ given, anew, states, fill }: WaybillForm = {}): ShownRecord<WaybillAndOrder> {
  /** Kept outside the store, so that the form stays as it is if reloading fails. */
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
 * Returns the volumes that must not have changed when the user submits the form. If a request of the user is still
 * unconfirmed, the signed volume may come from it, so only the total counts.
 */
export function getVisibleVolumes({ waybill: { totalVolume, signVolume, returnOp } }: WaybillAndOrder) {
  return getUnconfirmedCreates().some(({ status }) => status === 'noResponse')
    ? { totalVolume }
    : { totalVolume, signVolume, returnOp }
}
