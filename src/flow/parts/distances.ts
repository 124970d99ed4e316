import { AppBus } from '@/store/appBus'
import type { GeoFence } from '@/store/records/project'
import { metresBetween, pointOf, toMapPoint, type Coordinates } from '@/util/coordinates'

/** Metres from a phone or a truck to the centre of the plant's geofence; undefined while that is unknown. */
export function metresToPlant(place: Coordinates): number | undefined {
  return metresToFence(AppBus.vm.getRmcmanufacturer()?.geoFence, place)
}

/** The same for any geofence. */
export function metresToFence(fence: GeoFence | undefined, { longitude, latitude }: Coordinates): number | undefined {
  const center = pointOf(fence)
  return center && metresBetween(toMapPoint([Math.abs(Number(longitude)), latitude]), center)
}
