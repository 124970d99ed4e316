import type { GeoFence } from '@/store/records/project'
import { pointOf, type Point } from '@/util/coordinates'

/** The geofence of a plant or a site as maps draw it; undefined if its place is unknown. */
export function fenceMark(fence: GeoFence | undefined): { position: Point; radius: number } | undefined {
  const position = pointOf(fence)
  return position && { position, radius: fence?.radius ?? 0 }
}
