import { requireSupportedState } from '@/common/form/requireSupportedState'
import { FlowTable } from '@/flow/flowTable'
import { runFlow } from '@/flow/runFlow'
import { useOrderStore } from '@/store/modules/order'
import type { Order, OrderOption, OrderSequence, OrderState } from '@/store/records/order'

export interface LoadedOrders {
  /** The orders that the user changes or copies, sorted as in the sequence. */
  orders: Order[]
  /** All orders of the pour, including those that can no longer be changed in this way. */
  pour: Order[]
  sequence: OrderSequence | undefined
}

/** States in which an order can be changed or approved. Orders can be copied in all states. */
const EDITABLE_STATES: Partial<Record<OrderOption, (isCustomer: boolean) => readonly OrderState[]>> = {
  modify: (isCustomer) => (isCustomer ? ['pts_signing', 'pts_arranging'] : ['pts_signing']),
  modifyApproved: () => ['pts_arranging'],
  modifyAndApprove: () => ['pts_signing'],
}

/**
 * Loads an order and the orders of its sequence that can be changed in the same way. For the copy of a cancelled order,
 * these are the cancelled ones, because the others are still planned. Rejects if one fails to load.
 */
export async function loadOrders(taskID: string, option: OrderOption, isCustomer: boolean): Promise<LoadedOrders> {
  const store = useOrderStore()
  const findSequence = () =>
    store.getOrderSequences.find(({ sequenceTask }) => sequenceTask?.some(({ taskSid }) => taskSid === taskID))
  const { results } = await runFlow(FlowTable.construction_manager.fetchOrderSequences, {
    fetchOrderSequences: () => ({ taskID }),
    fetchOrderInfoListByOIDs: () => ({
      taskIDs: findSequence()?.sequenceTask?.map(({ taskSid }) => taskSid) ?? [taskID],
    }),
  })
  const { failure, orderInfoList } = results
  // "Not found" means that the order has no sequence. After any other error, orders of the pour might be missing.
  if (!orderInfoList || (failure && !failure.isNotFound)) throw failure ?? new Error('the orders were not read')
  const pour = orderInfoList as Order[]
  const current = pour.find((order) => order.taskID === taskID)
  const copiesCancelled = option === 'copy' && current?.state === 'pts_cancelled'
  const states = copiesCancelled ? ['pts_cancelled'] : EDITABLE_STATES[option]?.(isCustomer)
  const orders = states ? pour.filter(({ state }) => states.includes(state)) : pour
  requireSupportedState(current !== undefined && orders.includes(current))
  // A single remaining order is changed by itself, not as part of its sequence.
  const isOnlyOneEditable = orders.length === 1 && pour.length > 1
  return {
    orders,
    pour,
    sequence: isOnlyOneEditable ? undefined : findSequence(),
  }
}
