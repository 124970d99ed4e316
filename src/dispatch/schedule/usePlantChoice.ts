import { computed, type ComputedRef } from 'vue'
import { filled } from '@/common/form/rules'
import type { Option } from '@/common/form/options'
import type { FieldSpec } from '@/common/form/useForm'
import { useRmcplantsStore } from '@/store/modules/rmcplants'
import type { Order } from '@/store/records/order'
import { DebugLog } from '@/util/debugLog'

export const plantField: FieldSpec<string[]> = { label: '开启楼号', required: true, rules: [filled('请选择楼号')] }

/** The mixing plants that can run an order. */
export function usePlantChoice(): {
  plants: ComputedRef<Option<string>[]>
  /** Gives the plants that the order has already. */
  plantsOf: (order: Order) => Promise<string[]>
} {
  const store = useRmcplantsStore()
  const plants = computed(() => store.getAllRmcplants.map(({ mixerID, name }) => ({ value: mixerID, name })))
  return {
    plants,
    async plantsOf({ prdTaskMixer = [] }) {
      await store.fetchRmcplants().catch(DebugLog.log)
      const running = prdTaskMixer.map(({ mixerID }) => mixerID)
      return plants.value.map(({ value }) => value).filter((id) => running.includes(id))
    },
  }
}
