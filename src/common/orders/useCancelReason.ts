import { computed, watch, type ComputedRef } from 'vue'
import { useParamStore } from '@/store/modules/param'
import type { Order } from '@/store/records/order'
import { retryUntilLoaded } from '../page/retryUntilLoaded'

/** Returns why an order was cancelled: the reason, the responsible party and the remark. */
export function useCancelReason(order: () => Order | null | undefined): ComputedRef<string> {
  const params = useParamStore()
  const reasonAndParty = computed(() => {
    const { cancelReason, cancelResponsibilityParty } = order() ?? {}
    const party = params.getConfigOrderCancelReasons?.find(({ value }) => value === cancelResponsibilityParty)
    const reason = party?.children.find(({ value }) => value === cancelReason)
    return party && reason && `${reason.label}(${party.label})`
  })

  const loadReasons = retryUntilLoaded(() => params.fetchConfigOrderCancelReasons())
  watch(
    () => order()?.cancelReason,
    (reason) => reason && !params.getConfigOrderCancelReasons && void loadReasons(),
    { immediate: true },
  )
  return computed(() => [reasonAndParty.value, order()?.cancelRemark].filter(Boolean).join(', ') || '未填写')
}
