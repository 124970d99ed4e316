import type { GeoFence } from '@/store/records/project'
import { toMapPoint, type Point } from '@/util/coordinates'

/** The geofence of a plant or a site as maps draw it; undefined if its place is unknown. */
export function fenceMark(fence: GeoFence | undefined): { position: Point; radius: number } | undefined {
  const { center, radius = 0 } = fence ?? {}
  return center?.length ? { position: toMapPoint(center), radius } : undefined
}
