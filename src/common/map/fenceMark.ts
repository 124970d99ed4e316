import type { GeoFence } from '@/store/records/project'
import { fenceCenter, type Point } from '@/util/coordinates'

/** Returns the geofence of a plant or a site in map coordinates; undefined if its position is unknown. */
export function fenceMark(fence: GeoFence | undefined): { position: Point; radius: number } | undefined {
  const position = fenceCenter(fence)
  return position && { position, radius: fence?.radius ?? 0 }
}
