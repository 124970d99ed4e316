import type { SheetEntry } from '@/common/sheets/ActionSheet.vue'
import type { RouteEnd } from '@/common/map/orderRoute'
import { checkAMapApp, checkBaiduMapApp, openAMapNavigation, openBaiduMapNavigation } from '@/flow/steps/navigationApps'
import type { Waypoint } from '@/flow/types'
import { useLocationStore } from '@/store/modules/location'
import { toMapPoint, type Coordinates } from '@/util/coordinates'

/**
 * Returns an entry for each navigation app. Each app gets the start and the destination in its own coordinate system.
 * Only Baidu's app also gets the waypoints.
 */
export function getNavigationApps(src: RouteEnd, dest: RouteEnd, waypoints: Waypoint[]): SheetEntry[] {
  return [
    {
      title: '高德地图',
      async func() {
        await checkAMapApp()
        await openAMapNavigation({ start: toMapCoordinates(src), destination: toMapCoordinates(dest) })
      },
    },
    {
      title: '百度地图',
      async func() {
        await checkBaiduMapApp()
        // The store expects the start and the destination before the waypoints.
        const route = await toBaiduRoute([src, dest, ...waypoints])
        await openBaiduMapNavigation({ start: route.src, waypoints: route.navRoutes, destination: route.dest })
      },
    },
  ]
}

function toMapCoordinates({ longitude, latitude }: RouteEnd): Coordinates {
  const [x, y] = toMapPoint([longitude, latitude])
  return { longitude: x, latitude: y }
}

async function toBaiduRoute(points: Coordinates[]) {
  const locations = points.map(({ longitude, latitude }) => `${longitude},${latitude}`).join('|')
  const store = useLocationStore()
  await store.convertCoordinate({ data: { locations, source: 'WGS84', target: 'BD09' } })
  return store.getResultGPS
}
