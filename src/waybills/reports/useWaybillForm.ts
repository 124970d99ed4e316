import { watch } from 'vue'
import { servesState } from '@/common/form/servesState'
import { useRecord, type ShownRecord } from '@/common/record/useRecord'
import { FlowTable } from '@/flow/flowTable'
import { runFlow } from '@/flow/runFlow'
import { AppBus } from '@/store/appBus'
import type { WaybillState } from '@/store/records/waybill'
import { heldWaybill, type WaybillAndOrder } from '../useCurrentWaybill'

interface WaybillForm {
  /** What the last screen handed over; else the chosen waybill is taken, as the last screen has loaded it. */
  given?: WaybillAndOrder
  /** Loads the waybill again, though the last screen has done so. */
  anew?: boolean
  /** States that the form is meant for; any when absent. */
  states?: readonly WaybillState[]
  /** What the form takes from the load, with each one that comes. */
  fill?: (load: WaybillAndOrder) => void
}

/** The waybill under a form that signs it or reports on it. */
export function useWaybillForm({ given, anew, states, fill }: WaybillForm = {}): ShownRecord<WaybillAndOrder> {
  const held = () => given ?? heldWaybill()
  const record = useRecord({
    async load() {
      if (anew || !held()) await runFlow(FlowTable.mixer_drivers.fetchWaybillInfo)
      const waybill = held()?.waybill
      if (waybill && states && !servesState(waybill.state, states)) AppBus.vm.goBack()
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
