import { navigation } from '@/app/navigation'
import { useWaybillStore } from '@/store/modules/waybill'
import { useOrderStore } from '@/store/modules/order'
import { useCarStore } from '@/store/modules/car'
import type { Waybill } from '@/store/records/waybill'

/** Opens the detail page of a waybill. */
export function openWaybill(waybill: Pick<Waybill, 'taskDetailID'>): void {
  useWaybillStore().setWaybillOID(waybill)
  navigation.openRoute('waybillinfo')
}

/** Opens the map with the route and position of a waybill's truck. */
export function openTrip(waybill: Waybill): void {
  useOrderStore().setOrderOID(waybill)
  useCarStore().setCarOID({ value: waybill.carID })
  navigation.openRoute('mapnavigation', { isReturning: waybill.state === 'ptds_returning', waybill, isPump: false })
}
