import { computed, watch, type ComputedRef } from 'vue'
import { useParamStore } from '@/store/modules/param'
import type { Order } from '@/store/records/order'
import { DebugLog } from '@/util/debugLog'

/** Why an order was cancelled: the reason and the responsible party by their codes, and the dispatcher's remark. */
export function useCancelReason(order: () => Order | null | undefined): ComputedRef<string> {
  const params = useParamStore()
  const chosen = computed(() => {
    const { cancelReason, cancelResponsibilityParty } = order() ?? {}
    const party = params.getConfigOrderCancelReasons?.find(({ value }) => value === cancelResponsibilityParty)
    const reason = party?.children.find(({ value }) => value === cancelReason)
    return party && reason && `${reason.label}(${party.label})`
  })

  watch(
    () => order()?.cancelReason,
    (reason) => {
      if (reason && !params.getConfigOrderCancelReasons) params.fetchConfigOrderCancelReasons().catch(DebugLog.log)
    },
    { immediate: true },
  )
  return computed(() => [chosen.value, order()?.cancelRemark].filter(Boolean).join(', ') || '未填写')
}
