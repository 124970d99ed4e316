import { requireSupportedState } from '@/common/form/requireSupportedState'
import { FlowTable } from '@/flow/flowTable'
import { runFlow } from '@/flow/runFlow'
import { useOrderStore } from '@/store/modules/order'
import type { Order, OrderOption, OrderSequence, OrderState } from '@/store/records/order'

export interface LoadedOrders {
  /** In the order of the pour. */
  orders: Order[]
  /** The whole pour, also what can no longer be changed in this way. */
  pour: Order[]
  sequence: OrderSequence | undefined
}

/** The states in which an order can be changed in each way; copying is possible in any state. */
const EDITABLE_STATES: Partial<Record<OrderOption, (isCustomer: boolean) => readonly OrderState[]>> = {
  modify: (isCustomer) => (isCustomer ? ['pts_signing', 'pts_arranging'] : ['pts_signing']),
  modifyApproved: () => ['pts_arranging'],
  modifyAndApprove: () => ['pts_signing'],
}

/** Loads an order together with those of its sequence that can be changed in the same way. Rejects if any is missing. */
export async function loadOrders(taskID: string, option: OrderOption, isCustomer: boolean): Promise<LoadedOrders> {
  const store = useOrderStore()
  const find = () =>
    store.getOrderSequences.find(({ sequenceTask }) => sequenceTask?.some(({ taskSid }) => taskSid === taskID))
  const { found } = await runFlow(FlowTable.construction_manager.fetchOrderSequences, {
    fetchOrderSequences: () => ({ taskID }),
    fetchOrderInfoListByOIDs: () => ({
      taskIDs: find()?.sequenceTask?.map(({ taskSid }) => taskSid) ?? [taskID],
    }),
  })
  const { failure, orderInfoList } = found
  // An order without a sequence stands alone, but without an answer a part would pass for the whole pour.
  if (!orderInfoList || (failure && !failure.isNotFound)) throw failure ?? new Error('the orders were not read')
  const all = orderInfoList as Order[]
  const states = EDITABLE_STATES[option]?.(isCustomer)
  const orders = states ? all.filter(({ state }) => states.includes(state)) : all
  requireSupportedState(orders.some((order) => order.taskID === taskID))
  const isLastLeft = orders.length === 1 && all.length > 1
  return {
    orders,
    pour: all,
    sequence: isLastLeft ? undefined : find(),
  }
}
