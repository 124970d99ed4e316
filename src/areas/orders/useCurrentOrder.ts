import { usePlantRefresh } from '@/common/page/usePlantRefresh'
import { useRecord, type ShownRecord } from '@/common/record/useRecord'
import { useLoginStore } from '@/store/modules/login'
import { useOrderStore } from '@/store/modules/order'
import { useProjectStore } from '@/store/modules/project'
import type { Order } from '@/store/records/order'
import type { Project } from '@/store/records/project'
import { DebugLog } from '@/util/debugLog'

interface CurrentOrder {
  record: ShownRecord<{ order: Order }>
  /** Returns the order's project. Loads it unless it is the current project, and rejects if that fails. */
  loadProject: (order: Order) => Promise<Project>
}

/** Loads the selected order. Its project becomes the current project once it has loaded. */
export function useCurrentOrder(): CurrentOrder {
  const orders = useOrderStore()
  const projects = useProjectStore()
  const { getUserId: userID, getUserRoleGroup: role } = useLoginStore()
  const refreshPlant = usePlantRefresh()

  const record = useRecord({
    load,
    current: getStoredOrder,
    preview() {
      const order = orders.getAllOrder.find(({ taskID }) => taskID === orders.getOrderOID)
      return order && { order }
    },
  })

  async function load() {
    refreshPlant()
    // Customers can change an order only if these projects are known. They are missing if the home page has failed to
    // load them, if the customer has left it before, or if the app has started on another page.
    if (role?.name === 'customer' && !projects.customerManagerProjects)
      projects.fetchCustomerManagerProject({ id: userID }).catch(DebugLog.log)
    const { data: order } = await orders.fetchOrderByOID({ id: orders.getOrderOID })
    projects.judgeOrderRight(order)
    if (projects.getCurProjectInfo?.contractID !== order.contractID) projects.setCurProjectInfo(null)
    fetchProject(order).catch(DebugLog.log)
  }

  async function fetchProject({ contractID }: Order): Promise<Project> {
    const { data } = await projects.fetchProjectByOID({ id: contractID })
    projects.setCurProjectInfo(data)
    return data
  }

  async function loadProject(order: Order): Promise<Project> {
    const current = projects.getCurProjectInfo
    return current?.contractID === order.contractID ? current : fetchProject(order)
  }

  return { record, loadProject }
}

/** Returns the selected order if it is in the store. */
export function getStoredOrder(): { order: Order } | undefined {
  const { getOrderInfo: order, getOrderOID } = useOrderStore()
  return order && order.taskID === getOrderOID ? { order } : undefined
}
