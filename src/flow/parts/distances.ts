import { AppBus } from '@/store/appBus'
import type { GeoFence } from '@/store/records/project'
import { distanceBetweenPoints, fenceCenter, toMapPoint, type Coordinates } from '@/util/coordinates'

/**
 * Returns the metres from a phone or a truck to the centre of the plant's geofence, or undefined if the plant has none.
 */
export function metresToPlant(position: Coordinates): number | undefined {
  return metresToFenceCenter(AppBus.vm.getRmcmanufacturer()?.geoFence, position)
}

/** Does the same for any geofence. All plants are in China, so the sign of the longitude is ignored. */
export function metresToFenceCenter(
  fence: GeoFence | undefined,
  { longitude, latitude }: Coordinates,
): number | undefined {
  const center = fenceCenter(fence)
  return center && distanceBetweenPoints(toMapPoint([Math.abs(Number(longitude)), latitude]), center)
}
