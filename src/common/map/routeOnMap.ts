import type { RouteEnd, RouteRecord } from './orderRoute'
import { toMapPoint, type Coordinates, type Point } from '@/util/coordinates'
import type { MapPlaceMark } from './LiveMap.vue'

interface RouteOnMap {
  center?: Point
  plant?: MapPlaceMark
  site?: MapPlaceMark
  stops?: Point[]
}

/** Converts a truck's route for the map. `plantEnd` is the end at which the plant is. */
export function routeOnMap({ src, dest, navRoutes }: RouteRecord, plantEnd: 'src' | 'dest'): RouteOnMap {
  const [plant, site] = plantEnd === 'src' ? [src, dest] : [dest, src]
  const end = dest ?? src
  return {
    center: end && pointOnMap(end),
    plant: toPlaceMark(plant),
    site: toPlaceMark(site),
    stops: src && dest && [src, ...navRoutes, dest].map(pointOnMap),
  }
}

function pointOnMap({ longitude, latitude }: Coordinates): Point {
  return toMapPoint([longitude, latitude])
}

function toPlaceMark(end: RouteEnd | undefined): MapPlaceMark | undefined {
  return end && { position: pointOnMap(end), radius: end.radius }
}
