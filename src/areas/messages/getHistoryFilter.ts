import type { RouteParams } from '@/store/screenParams'
import { useCarStore } from '@/store/modules/car'
import { useDriverauxiliaryStore } from '@/store/modules/driverauxiliary'
import { useOrderStore } from '@/store/modules/order'
import { usePipeStore } from '@/store/modules/pipe'
import { usePumpStore } from '@/store/modules/pump'
import { useWaybillStore } from '@/store/modules/waybill'

interface HistoryFilter {
  /** Selects the messages about the record. */
  filter: Record<string, unknown>
  empty: string
}

const filterBySubtask = (id: string | undefined, name: string): HistoryFilter => ({
  filter: { subtaskID: [id ?? ''] },
  empty: `暂没有本${name}历史消息！`,
})

/**
 * The filter for each page that can open the history. Each uses the selected ID, because the store may still contain the
 * previous record.
 */
const pageFilters: Partial<Record<string, () => HistoryFilter>> = {
  orderinfo: () => ({
    filter: { taskID: [useOrderStore().getOrderOID ?? ''] },
    empty: '暂没有本订单历史消息！',
  }),
  waybillinfo: () => filterBySubtask(useWaybillStore().getWaybillOID, '货单'),
  auxiliarybillinfo: () => filterBySubtask(useDriverauxiliaryStore().getDriverAuxiliaryOID, '辅助单'),
  // `@<>` excludes a value: the history leaves out messages about queuing.
  carinfo: () => ({
    filter: { carID: [useCarStore().getCarOID ?? ''], 'type@<>': 'msg_mixing_car_queuing' },
    empty: '暂没有本车辆历史消息！',
  }),
  pumptaskinfo: () => filterBySubtask(usePumpStore().getPumpTaskOID, '任务单'),
  pipetaskinfo: () => filterBySubtask(usePipeStore().getPipeTaskOID, '任务单'),
}

/** Selects the messages about a page's record: those to the user, and the user's own reports. */
export function getHistoryFilter(
  page: RouteParams['historymsg']['nowpage'] | undefined,
  userID: string | undefined,
): HistoryFilter {
  const { filter, empty } = pageFilters[page ?? '']?.() ?? { filter: {}, empty: '暂没有历史消息' }
  const ownMessages = [
    { category: 'ptmcr_message', receiverID: userID },
    { category: 'ptmcr_report', senderID: userID },
  ]
  const conditions = Object.entries(filter).map(([key, value]) => ({ [key]: value }))
  return { filter: { $and: [...conditions, { $or: ownMessages }] }, empty }
}
