import { computed, shallowRef, type ComputedRef } from 'vue'
import { useCarPosition } from '@/common/map/useCarPosition'
import { useRecord } from '@/common/record/useRecord'
import { fetchMapViewInfo, setMapViewInfo, type RouteRecord } from '@/common/map/orderRoute'
import { useCarStore } from '@/store/modules/car'
import { useWaybillStore } from '@/store/modules/waybill'
import type { GnssPosition } from '@/store/records/car'
import type { Waybill } from '@/store/records/waybill'
import type { RouteParams } from '@/store/screenParams'
import { toMapPoint } from '@/util/coordinates'
import { speedTitle, toMapTruck } from '@/common/map/toMapTruck'
import type { NavigationMapData } from './navigationMapData'
import { estimateRemainingTrip, getRemainingTrip, UNKNOWN_TRIP, type RemainingTrip } from './remainingTrip'

/** The route of the current truck for the current order. Updates the truck's position while the screen is open. */
export function useOrderRoute(params: Partial<RouteParams['mapnavigation']>): ComputedRef<NavigationMapData> {
  const { isReturning = false, isPump = false, waybill } = params
  const route = shallowRef<RouteRecord>()
  const record = useRecord({
    async load() {
      await fetchMapViewInfo()
      route.value = setMapViewInfo({ isReturning })
    },
    current: () => route.value,
  })

  /** The waybill, reloaded with each new position of the truck. */
  const latestWaybill = shallowRef<Waybill>()
  const { position, seenAt } = useCarPosition(useCarStore().getCarOID, async () => {
    if (!waybill) return
    const { data } = await useWaybillStore().fetchWaybillInfo({ id: waybill.taskDetailID })
    latestWaybill.value = data
  })

  function getRemaining({ lon, lat, vec1 }: GnssPosition): RemainingTrip {
    const { src, dest } = record.shown ?? {}
    if (!src || !dest) return UNKNOWN_TRIP
    if (waybill) return latestWaybill.value ? getRemainingTrip(latestWaybill.value) : UNKNOWN_TRIP
    return estimateRemainingTrip([lon, lat], toMapPoint([dest.longitude, dest.latitude]), vec1)
  }

  const icon = isPump ? 'pump' : isReturning ? 'mixerReturning' : 'mixer'
  return computed(() => ({
    route: record.shown,
    plantEnd: isReturning ? 'dest' : 'src',
    state: record.state,
    retry: record.refresh,
    remaining: UNKNOWN_TRIP,
    ...(position.value && {
      truck: { ...toMapTruck(position.value), icon },
      title: speedTitle(position.value),
      seenAt: seenAt.value,
      remaining: getRemaining(position.value),
    }),
  }))
}
