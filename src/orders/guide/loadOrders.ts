import { FlowTable } from '@/flow/flowTable'
import { runFlow } from '@/flow/runFlow'
import { useOrderStore } from '@/store/modules/order'
import type { Order, OrderSequence } from '@/store/records/order'

interface LoadedOrders {
  /** In the order of the pour; none when one of them cannot be had. */
  orders: Order[]
  sequence: OrderSequence | undefined
}

/** An order with the others of its sequence, or alone where there is none. */
export async function loadOrders(taskID: string): Promise<LoadedOrders> {
  const store = useOrderStore()
  const find = () =>
    store.getOrderSequences.find(({ sequenceTask }) => sequenceTask?.some(({ taskSid }) => taskSid === taskID))
  const { found } = await runFlow(FlowTable.construction_manager.fetchOrderSequences, () => ({
    data: { taskID },
    taskIDs: find()?.sequenceTask?.map(({ taskSid }) => taskSid) ?? [taskID],
  }))
  return { orders: (found.orderInfoList ?? []) as Order[], sequence: find() }
}
