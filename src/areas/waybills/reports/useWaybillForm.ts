import { shallowRef, watch } from 'vue'
import { requireSupportedState } from '@/common/form/requireSupportedState'
import { useRecord, type ShownRecord } from '@/common/record/useRecord'
import type { WaybillState } from '@/store/records/waybill'
import { getUnconfirmedCreates } from '@/store/requests/createRequests'
import { getStoredWaybill, loadWaybill, type WaybillAndOrder } from '../useCurrentWaybill'

interface WaybillFormOptions {
  /** The waybill from the previous screen. By default, the selected one from the store. */
  initial?: WaybillAndOrder
  /** Reloads the waybill even if the previous screen has just loaded it. */
  alwaysReload?: boolean
  /**
   * States in which the form can be opened; all by default. An open form stays open when the state changes, and is
   * restored in any state after a restart.
   */
  states?: readonly WaybillState[]
  /** Fills in the form. Called if the store already has the waybill, and each time it has loaded. */
  fill?: (loaded: WaybillAndOrder) => void
}

/** Loads the selected waybill for a form that signs for it or reports a problem. */
export function useWaybillForm({
  initial,
  alwaysReload,
  states,
  fill,
}: WaybillFormOptions = {}): ShownRecord<WaybillAndOrder> {
  /** Kept outside the store, so that the form stays as it is if reloading fails. */
  const loaded = shallowRef(initial ?? getStoredWaybill())
  /** True if the previous screen has just loaded the waybill, so that the first `load` need not request it again. */
  let isFresh = !alwaysReload && loaded.value !== undefined

  const record = useRecord({
    async load() {
      if (!isFresh) loaded.value = await loadWaybill()
      else if (loaded.value && states) requireSupportedState(states.includes(loaded.value.waybill.state))
      isFresh = false
    },
    current: () => loaded.value,
  })

  watch(
    () => record.current,
    (current) => current && fill?.(current),
    { immediate: true },
  )
  return record
}

/**
 * Returns the volumes that must not have changed when the user submits the form. If a request of the user is still
 * unconfirmed, the signed volume may come from it, so only the total counts.
 */
export function getComparedVolumes({ waybill: { totalVolume, signVolume, returnOp } }: WaybillAndOrder) {
  return getUnconfirmedCreates().length ? { totalVolume } : { totalVolume, signVolume, returnOp }
}
