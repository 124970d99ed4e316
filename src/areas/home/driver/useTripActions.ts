import { nextTick, ref, type Ref } from 'vue'
import type { ScreenNavigation } from '@/app/useScreen'
import { withLoadingOverlay } from '@/common/page/withLoadingOverlay'
import { showQrcode } from '@/common/qrcode/showQrcode'
import { openTrip, openWaybill } from '@/common/waybills/openWaybill'
import type { Order } from '@/store/records/order'
import type { Waybill } from '@/store/records/waybill'
import type { DriverWork } from './driverWork'

interface TripOptions {
  work: () => DriverWork | undefined
  loadMissingOrder: () => Promise<void>
  /** The navigation of the home page, which does nothing once the driver has left it. */
  screen: ScreenNavigation
}

interface TripActions {
  /** Set to true to open the dialog that starts the unloading. The dialog resets it. */
  isUnloadingRequested: Ref<boolean>
  unload: () => unknown
  reportSurplus: () => unknown
  showCode: () => unknown
  openWaybill: () => unknown
  navigate: () => unknown
}

export function useTripActions({ work, loadMissingOrder, screen }: TripOptions): TripActions {
  const isUnloadingRequested = ref(false)

  /**
   * Returns a function that runs the action with the trip's waybill and order. If the order is missing, the driver's
   * work is reloaded first. If the driver has another waybill by then, the action does not run.
   */
  function withOrder(action: (waybill: Waybill, order: Order) => unknown) {
    return async () => {
      const waybillID = work()?.waybill?.taskDetailID
      if (!work()?.order) await withLoadingOverlay('正在处理', loadMissingOrder)
      // The unloading dialog is rendered only if there is an order. Wait until it can react to `isUnloadingRequested`.
      await nextTick()
      const { waybill, order } = work() ?? {}
      if (waybill && order && waybill.taskDetailID === waybillID) action(waybill, order)
    }
  }

  function withWaybill<T>(action: (waybill: Waybill) => T) {
    return () => {
      const { waybill } = work() ?? {}
      return waybill && action(waybill)
    }
  }

  return {
    isUnloadingRequested,
    unload: withOrder(() => (isUnloadingRequested.value = true)),
    reportSurplus: withOrder((waybillInfo, orderInfo) =>
      screen.openRoute('waybillsurplus', { waybillInfo, orderInfo }),
    ),
    showCode: withWaybill(({ taskDetailID, taskDetailNo }) =>
      showQrcode(screen, `货单${taskDetailNo}`, 'prd_task_detail', taskDetailID),
    ),
    openWaybill: withWaybill(openWaybill),
    navigate: withWaybill(openTrip),
  }
}
