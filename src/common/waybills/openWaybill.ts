import { AppBus } from '@/store/appBus'
import type { Waybill } from '@/store/records/waybill'

/** Shows a waybill on its own page. */
export function openWaybill(waybill: Pick<Waybill, 'taskDetailID'>): void {
  AppBus.vm.setWaybillOID(waybill)
  AppBus.vm.openRoute('waybillinfo')
}

/** Shows on the map how far the truck of a waybill has got. */
export function openTrip(waybill: Waybill): void {
  const { vm } = AppBus
  vm.setOrderOID(waybill)
  vm.setCarOID({ value: waybill.carID })
  vm.openRoute('mapnavigation', { isReturning: waybill.state === 'ptds_returning', waybill, isPump: false })
}
