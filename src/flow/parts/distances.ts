import { AppBus } from '@/store/appBus'
import type { GeoFence } from '@/store/records/project'
import { metresBetween, toMapPoint, type Coordinates } from '@/util/coordinates'

/** Metres from a phone or a truck to the centre of the plant's geofence; undefined while that is unknown. */
export function metresToPlant(place: Coordinates): number | undefined {
  return metresToFence(AppBus.vm.getRmcmanufacturer()?.geoFence, place)
}

/** The same for any geofence. */
export function metresToFence(fence: GeoFence | undefined, { longitude, latitude }: Coordinates): number | undefined {
  const [east, north] = fence?.center ?? []
  if (east === undefined || north === undefined) return undefined
  return metresBetween(toMapPoint([Math.abs(Number(longitude)), latitude]), toMapPoint([east, north]))
}
