import type { OrderCancelBody } from '@/store/records/order'

export const CANCEL_REASONS = ['工地未准备好', '订单重复申报']

/** Returns the request body for a cancellation. The reason goes into every field in which the plant may look for it. */
export function cancelBody(chosen: string, typed: string): OrderCancelBody {
  const reason = chosen ? `${[chosen, typed].filter(Boolean).join(', ')}。 ` : typed
  return { cancelReason: reason, cancelRemark: reason, cancelResponsibilityParty: '施工方', notes: reason }
}
