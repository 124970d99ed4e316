import { nextTick, ref, type Ref } from 'vue'
import { AppBus, type Navigation } from '@/store/appBus'
import { useQrcodeStore } from '@/store/modules/qrcode'
import type { Order } from '@/store/records/order'
import type { Waybill } from '@/store/records/waybill'
import type { DriverWork } from './driverWork'

interface TripOptions {
  work: () => DriverWork | undefined
  update: () => Promise<unknown>
  /** The way out of the home, open while the driver is there. */
  screen: Pick<Navigation, 'openRoute'>
}

interface TripActions {
  /** The dialog about the start is wanted. */
  isUnloading: Ref<boolean>
  unload: () => unknown
  reportSurplus: () => unknown
  showCode: () => unknown
  openWaybill: () => unknown
  navigate: () => unknown
}

/** What a driver can do about his trip. */
export function useTripActions({ work, update, screen }: TripOptions): TripActions {
  const { vm } = AppBus
  const isUnloading = ref(false)

  /** What needs the trip's order asks for it once more when it could not be had. */
  function withOrder(act: (waybill: Waybill, order: Order) => unknown) {
    return async () => {
      const named = work()?.waybill?.taskDetailID
      if (!work()?.order) await update()
      await nextTick()
      const { waybill, order } = work() ?? {}
      if (waybill && order && waybill.taskDetailID === named) act(waybill, order)
    }
  }

  function onWaybill<T>(act: (waybill: Waybill) => T) {
    return () => {
      const { waybill } = work() ?? {}
      return waybill && act(waybill)
    }
  }

  return {
    isUnloading,
    unload: withOrder(() => (isUnloading.value = true)),
    reportSurplus: withOrder((waybillInfo, orderInfo) =>
      screen.openRoute('waybillsurplus', { waybillInfo, orderInfo }),
    ),
    showCode: onWaybill(async ({ taskDetailID, taskDetailNo }) => {
      const data = { relationResourceId: taskDetailID, relationResourceType: 'prd_task_detail' } as const
      const { quickResponseCodeID } = await useQrcodeStore().createQrcode({ data })
      screen.openRoute('qrcodeshow', { title: `货单${taskDetailNo}`, qrcodeValue: quickResponseCodeID })
    }),
    openWaybill: onWaybill((waybill) => {
      vm.setWaybillOID(waybill)
      vm.openRoute('waybillinfo')
    }),
    navigate: onWaybill((waybill) => {
      vm.setOrderOID(waybill)
      vm.setCarOID({ value: waybill.carID })
      vm.openRoute('mapnavigation', { isReturning: waybill.state === 'ptds_returning', waybill, isPump: false })
    }),
  }
}
