import { Settings } from '@/config/settings'
import type { Waypoint } from '@/flow/types'
import type { WebMap } from '@/platform/map'
import { addGeofenceCircle, addPlantMarker } from '@/platform/map/mapMarkers'
import { useOrderStore } from '@/store/modules/order'
import { useProjectStore } from '@/store/modules/project'
import { useRmcmanufacturerStore } from '@/store/modules/rmcmanufacturer'
import type { GeoFence } from '@/store/records/project'
import { ignoreFailure } from '@/store/requests/requestError'
import { notify } from '@/store/notify'
import { fenceCenter, type Coordinates, type Point } from '@/util/coordinates'
import { letterAt } from '@/util/values'
import { fenceMark } from './fenceMark'

/**
 * A truck's route and its current position (`latitude`, `longitude`), in the servers' coordinates. An end of the route
 * without a geofence is undefined.
 */
export interface RouteRecord extends Partial<Coordinates<number>> {
  src?: RouteEnd
  dest?: RouteEnd
  navRoutes: Waypoint[]
  isReturning: boolean
}

export interface RouteEnd extends Coordinates<number> {
  /** Metres. */
  radius: number
}

interface RouteOptions {
  isReturning?: boolean
  vehicleLocation?: { coordinates: Point }
}

/** Loads everything that the route of the current order's trucks depends on. */
export async function fetchMapViewInfo(): Promise<void> {
  const [orders, projects] = [useOrderStore(), useProjectStore()]
  const [{ data: order }] = await Promise.all([
    orders.fetchOrderByOID({ id: orders.getOrderOID }),
    useRmcmanufacturerStore().fetchRmcmanufacturer(),
  ])
  if (order.navRoutes || order.contractID === projects.getProjectInfo?.contractID) return
  // If the project's routes fail to load, the map service chooses the route.
  await projects.fetchProjectByOID({ id: order.contractID }).catch(ignoreFailure)
}

/** Returns the route of the current order's trucks, from the plant to the site or back. */
export function setMapViewInfo({ isReturning = false, vehicleLocation }: RouteOptions): RouteRecord {
  const order = useOrderStore().getOrderInfo
  const plant = toRouteEnd(useRmcmanufacturerStore().getRmcmanufacturer?.geoFence)
  const site = toRouteEnd(order?.prdTaskGeofence)
  if (!site) notify('订单地理围栏未定义')

  const project = useProjectStore().getProjectInfo
  const projectRoutes = project?.contractID === order?.contractID ? project?.navRoutes : undefined
  const routes = order?.navRoutes ?? projectRoutes ?? []
  const waypoints = routes
    .filter((route) => (route.return === 1) === isReturning)
    .flatMap((route): Point[] => route.waypoints ?? [])
  return {
    latitude: vehicleLocation?.coordinates[1],
    longitude: vehicleLocation?.coordinates[0],
    src: isReturning ? site : plant,
    dest: isReturning ? plant : site,
    navRoutes: waypoints.map(([longitude, latitude], index) => ({ name: letterAt(index), longitude, latitude })),
    isReturning,
  }
}

/** Draws the plant and its geofence, if they are known. Not used by any screen: `LiveMap` draws them itself. */
export function markRmcmanufacturer(map: WebMap): void {
  const plant = fenceMark(useRmcmanufacturerStore().getRmcmanufacturer?.geoFence)
  if (!plant) return
  addPlantMarker(map, plant.position)
  addGeofenceCircle(map, plant.position, plant.radius)
}

/** Returns the initial center of maps: the plant, or the configured region if the plant is unknown. */
export function getMapInitCenter(): Point {
  return fenceCenter(useRmcmanufacturerStore().getRmcmanufacturer?.geoFence) ?? [...Settings.region.center]
}

function toRouteEnd(fence: GeoFence | undefined): RouteEnd | undefined {
  const [longitude, latitude] = fence?.center ?? []
  if (longitude === undefined || latitude === undefined) return undefined
  return { latitude, longitude, radius: fence?.radius ?? 0 }
}
