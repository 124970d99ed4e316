import { watch } from 'vue'
import { navigation } from '@/app/navigation'
import { servesState } from '@/common/form/servesState'
import { useRecord, type ShownRecord } from '@/common/record/useRecord'
import { FlowTable } from '@/flow/flowTable'
import { runFlow } from '@/flow/runFlow'
import type { WaybillState } from '@/store/records/waybill'
import { heldWaybill, type WaybillAndOrder } from '../useCurrentWaybill'

interface WaybillForm {
  /** The load that the previous screen handed over; by default the form uses the chosen waybill from the store. */
  given?: WaybillAndOrder
  /** Loads the waybill again, though the previous screen has done so. */
  anew?: boolean
  /** States that the form is for; in any other the screen closes. All states by default. */
  states?: readonly WaybillState[]
  /** Fills the form; called with each load that arrives. */
  fill?: (load: WaybillAndOrder) => void
}

/** The chosen waybill, for a form that signs it or reports on it. */
export function useWaybillForm({ given, anew, states, fill }: WaybillForm = {}): ShownRecord<WaybillAndOrder> {
  const held = () => given ?? heldWaybill()
  const record = useRecord({
    async load() {
      if (anew || !held()) await runFlow(FlowTable.mixer_drivers.fetchWaybillInfo)
      const waybill = held()?.waybill
      if (waybill && states && !servesState(waybill.state, states)) navigation.goBack()
    },
    held,
  })

  watch(
    () => record.held,
    (load) => load && fill?.(load),
    { immediate: true },
  )
  return record
}
