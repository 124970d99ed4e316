import type { SheetEntry } from '@/common/sheets/ActionSheet.vue'
import type { RouteEnd } from '@/common/map/orderRoute'
import { checkAMapApp, checkBaiduMapApp, openAMapNavigation, openBaiduMapNavigation } from '@/flow/steps/navigationApps'
import type { Waypoint } from '@/flow/types'
import { useLocationStore } from '@/store/modules/location'
import { toMapPoint, type Coordinates } from '@/util/coordinates'

/** The phone's navigation apps. Each gets the route in its own coordinate system. */
export function getNavigationApps(src: RouteEnd, dest: RouteEnd, through: Waypoint[]): SheetEntry[] {
  return [
    {
      title: '高德地图',
      async func() {
        await checkAMapApp()
        await openAMapNavigation({ start: onMap(src), destination: onMap(dest) })
      },
    },
    {
      title: '百度地图',
      async func() {
        await checkBaiduMapApp()
        const route = await toBaiduRoute([src, dest, ...through])
        await openBaiduMapNavigation({ start: route.src, through: route.navRoutes, destination: route.dest })
      },
    },
  ]
}

function onMap({ longitude, latitude }: RouteEnd): Coordinates {
  const [x, y] = toMapPoint([longitude, latitude])
  return { longitude: x, latitude: y }
}

async function toBaiduRoute(points: Coordinates[]) {
  const locations = points.map(({ longitude, latitude }) => `${longitude},${latitude}`).join('|')
  const store = useLocationStore()
  await store.convertCoordinate({ data: { locations, source: 'WGS84', target: 'BD09' } })
  return store.getResultGPS
}
