import { Settings } from '@/config/settings'
import { platform } from '@/platform'
import { notify } from '@/store/notify'
import { showAlert } from '@/ui/alert'
import type { Coordinates } from '@/util/coordinates'
import { DebugLog } from '@/util/debugLog'
import type { NavigationRoute } from '../types'
import { step, STOP } from '../parts/step'

const AMAP = { androidPackage: 'com.autonavi.minimap', iosScheme: 'iosamap://', name: '高德地图', log: 'Amap exist' }
const BAIDU = {
  androidPackage: 'com.baidu.BaiduMap',
  iosScheme: 'baidumap://',
  name: '百度地图',
  log: 'Baidu map exist',
}
type NavigationApp = typeof AMAP

/** Both functions tell the user if the app is missing, and reject. */
export const checkAMapApp = () => checkApp(AMAP)
export const checkBaiduMapApp = () => checkApp(BAIDU)

async function checkApp({ androidPackage, iosScheme, name, log }: NavigationApp): Promise<void> {
  if (await platform.appLauncher.isInstalled(isIOS() ? iosScheme : androidPackage)) return DebugLog.log(log)
  showAlert({ title: '导航失败', message: `您尚未安装${name}`, kind: 'error', closesAfter: 1000 })
  throw new Error(`${androidPackage} is missing`)
}

/**
 * Expects coordinates in the map's own system, GCJ-02. Without a start, the route begins at the phone's position. AMap
 * gets no waypoints.
 */
export function openAMapNavigation({ start, destination }: NavigationRoute): Promise<void> {
  const [lat, lon] = formatDegrees(destination, 6)
  if (!start) {
    const scheme = isIOS() ? 'iosamap' : 'androidamap'
    const name = encodeURIComponent(Settings.destinationName)
    return launch(
      `${scheme}://navi?sourceApplication=appname&poiname=${name}&lat=${lat}&lon=${lon}&dev=0&style=2`,
      AMAP,
    )
  }
  const [slat, slon] = formatDegrees(start, 6)
  const from = `sid=BGVIS1&slat=${slat}&slon=${slon}`
  const to = `did=BGVIS2&dlat=${lat}&dlon=${lon}`
  const address = isIOS()
    ? `iosamap://path/?sourceApplication=appname&${from}&sname=&${to}&dname=&dev=0&t=0`
    : `amapuri://route/plan/?${from}&sname=起点&${to}&dname=终点&dev=0&t=0`
  return launch(address, AMAP)
}

/** Expects coordinates in Baidu's own system, BD-09. */
export function openBaiduMapNavigation({ start, waypoints = [], destination }: NavigationRoute): Promise<void> {
  const formatPlace = (name: string, point: Coordinates) => `name:${name}|latlng:${formatDegrees(point, 5).join()}`
  const viaPoints = waypoints.map(({ name, ...point }) => {
    const [lat, lng] = formatDegrees(point, 5)
    return { name, lat, lng }
  })
  const address = [
    start && `origin=${formatPlace('起点', start)}`,
    `destination=${formatPlace('工地', destination)}`,
    'mode=driving',
    viaPoints.length > 0 && `viaPoints=${JSON.stringify({ viaPoints })}`,
    'src=com.quarvel.kro',
  ]
  return launch(encodeURI(`baidumap://map/direction?${address.filter(Boolean).join('&')}`), BAIDU)
}

async function launch(address: string, { androidPackage }: NavigationApp): Promise<void> {
  DebugLog.log(address)
  try {
    await platform.appLauncher.launch(address, androidPackage)
    DebugLog.log('Start app successfully')
  } catch (error) {
    DebugLog.log('Start app fail')
    DebugLog.log(error)
    throw error
  }
}

function formatDegrees({ latitude, longitude }: Coordinates, digits: number): [latitude: string, longitude: string] {
  return [Number(latitude).toFixed(digits), Number(longitude).toFixed(digits)]
}

function isIOS(): boolean {
  return platform.device.platform === 'iOS'
}

export const funcCheckAMap = checkStep(AMAP)
export const funcCheckBaiduMap = checkStep(BAIDU)
export const funcOpenAMap = openStep(openAMapNavigation)
export const funcOpenBaiduMap = openStep(openBaiduMapNavigation)

function checkStep(app: NavigationApp) {
  return step({
    needsInput: false,
    returnsResult: false,
    onFailure: 'end',
    async run() {
      try {
        await checkApp(app)
      } catch {
        notify(`当前未安装${app.name}`)
        return STOP
      }
    },
  })
}

/** Ends the flow, because the user is now in the other app. */
function openStep(open: (route: NavigationRoute) => Promise<void>) {
  return step<'openAMap' | 'openBaiduMap'>({
    onFailure: 'end',
    async run(_root, { route }) {
      if (route) await open(route)
      return STOP
    },
  })
}
