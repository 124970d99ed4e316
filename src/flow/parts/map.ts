import { Settings } from '@/config/settings'
import type { WebMap } from '@/platform/map'
import { addGeofenceCircle, addPlantMarker } from '@/platform/map/mapMarkers'
import { AppBus } from '@/store/appBus'
import type { GeoFence } from '@/store/records/project'
import { RequestError } from '@/store/requests/requestError'
import { tell } from '@/store/tell'
import { metresBetween, toMapPoint, type Coordinates, type Point } from '@/util/coordinates'
import { letterAt } from '@/util/values'
import type { Waypoint } from '../types'

/** A truck's route in the servers' coordinates; an end without a geofence is absent. */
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

interface RouteQuestion {
  isReturning?: boolean
  vehicleLocation?: { coordinates: Point }
}

/** Loads everything that the route of the current order's trucks depends on. */
export async function fetchMapViewInfo(): Promise<void> {
  const { vm } = AppBus
  const [{ data: order }] = await Promise.all([vm.fetchOrderByOID({ id: vm.getOrderOID() }), vm.fetchRmcmanufacturer()])
  if (order.navRoutes || order.contractID === vm.getProjectInfo()?.contractID) return
  try {
    await vm.fetchProjectByOID({ id: order.contractID })
  } catch (error) {
    // Without the project's routes, the shortest one is shown.
    if (!(error instanceof RequestError)) throw error
  }
}

/** The route of the current order's trucks, from the plant to the site or back. */
export function setMapViewInfo({ isReturning = false, vehicleLocation }: RouteQuestion): RouteRecord {
  const { vm } = AppBus
  const order = vm.getOrderInfo()
  const plant = endOf(vm.getRmcmanufacturer()?.geoFence)
  const site = endOf(order?.prdTaskGeofence)
  if (!site) tell('订单地理围栏未定义')

  const project = vm.getProjectInfo()
  const ofProject = project?.contractID === order?.contractID ? project?.navRoutes : undefined
  const routes = order?.navRoutes ?? ofProject ?? []
  const waypoints = routes
    .filter((route) => (route.return === 1) === isReturning)
    .flatMap((route): Point[] => route.waypoints ?? [])
  return {
    latitude: vehicleLocation?.coordinates[1],
    longitude: vehicleLocation?.coordinates[0],
    src: isReturning ? site : plant,
    dest: isReturning ? plant : site,
    navRoutes: waypoints.map(([longitude, latitude], at) => ({ name: letterAt(at), longitude, latitude })),
    isReturning,
  }
}

/** Draws the plant and its geofence, if they are known. */
export function markRmcmanufacturer(map: WebMap): void {
  const plant = endOf(AppBus.vm.getRmcmanufacturer()?.geoFence)
  if (!plant) return
  const center = toMapPoint([plant.longitude, plant.latitude])
  addPlantMarker(map, center)
  addGeofenceCircle(map, center, plant.radius)
}

/** Where maps start: at the plant, or in the middle of the region. */
export function getMapInitCenter(): Point {
  const plant = endOf(AppBus.vm.getRmcmanufacturer()?.geoFence)
  return plant ? toMapPoint([plant.longitude, plant.latitude]) : [...Settings.region.center]
}

/** Metres from a phone or a truck to the centre of the plant's geofence; undefined while that is unknown. */
export function metresToPlant(place: Coordinates): number | undefined {
  return metresToFence(AppBus.vm.getRmcmanufacturer()?.geoFence, place)
}

/** The same for any geofence. */
export function metresToFence(fence: GeoFence | undefined, { longitude, latitude }: Coordinates): number | undefined {
  const middle = endOf(fence)
  if (!middle) return undefined
  const here = toMapPoint([Math.abs(Number(longitude)), latitude])
  return metresBetween(here, toMapPoint([middle.longitude, middle.latitude]))
}

function endOf(fence: GeoFence | undefined): RouteEnd | undefined {
  const [longitude, latitude] = fence?.center ?? []
  if (longitude === undefined || latitude === undefined) return undefined
  return { latitude, longitude, radius: fence?.radius ?? 0 }
}
