import type { RouteEnd, RouteRecord } from './orderRoute'
import { toMapPoint, type Coordinates, type Point } from '@/util/coordinates'
import type { MapPlaceMark } from './LiveMap.vue'

interface RouteOnMap {
  center?: Point
  plant?: MapPlaceMark
  site?: MapPlaceMark
  stops?: Point[]
}

/** Converts a truck's route for the map. `plantAt` tells which end is the plant. */
export function routeOnMap({ src, dest, navRoutes }: RouteRecord, plantAt: 'src' | 'dest'): RouteOnMap {
  const [plant, site] = plantAt === 'src' ? [src, dest] : [dest, src]
  const end = dest ?? src
  return {
    center: end && onMap(end),
    plant: mark(plant),
    site: mark(site),
    stops: src && dest && [src, ...navRoutes, dest].map(onMap),
  }
}

function onMap({ longitude, latitude }: Coordinates): Point {
  return toMapPoint([longitude, latitude])
}

function mark(end: RouteEnd | undefined): MapPlaceMark | undefined {
  return end && { position: onMap(end), radius: end.radius }
}
