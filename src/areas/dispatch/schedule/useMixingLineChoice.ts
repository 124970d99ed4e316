import { computed } from 'vue'
import { filled } from '@/common/form/rules'
import type { FieldSpec } from '@/common/form/useForm'
import { useRmcplantsStore } from '@/store/modules/rmcplants'
import type { Order } from '@/store/records/order'

export const mixingLineField: FieldSpec<string[]> = { label: '开启楼号', required: true, rules: [filled('请选择楼号')] }

/** Options for a form field that selects the mixing lines of an order. */
export function useMixingLineChoice() {
  const store = useRmcplantsStore()
  const mixingLines = computed(() => store.getAllRmcplants.map(({ mixerID, name }) => ({ value: mixerID, name })))

  /** Returns the IDs of the mixing lines that are assigned to the order. */
  function mixingLinesOfOrder({ prdTaskMixer }: Order): string[] {
    const ids = prdTaskMixer?.map(({ mixerID }) => mixerID)
    return mixingLines.value.map(({ value }) => value).filter((id) => ids?.includes(id))
  }

  return { mixingLines, loadMixingLines: store.fetchRmcplants, mixingLinesOfOrder }
}
