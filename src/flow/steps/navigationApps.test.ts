import { expect, it, vi } from 'vitest'
import type { PlatformName } from '@/platform'
import { usePhone } from '@/testing/phone'
import { showAlert } from '@/ui/alert'
import type { NavigationRoute } from '../types'
import { checkAMapApp, checkBaiduMapApp, openAMapNavigation, openBaiduMapNavigation } from './navigationApps'

vi.mock('@/ui/alert')

const start = { latitude: '30.1532', longitude: '120.2144' }
const destination = { latitude: 30.2741504, longitude: 120.15 }
const waypoints = [{ name: 'A', latitude: 30.2, longitude: 120.2 }]
const apps = ['com.autonavi.minimap', 'com.baidu.BaiduMap']

it.each<[string, PlatformName, typeof openAMapNavigation, NavigationRoute, string]>([
  [
    "AMap on Android from the phone's position",
    'Android',
    openAMapNavigation,
    { destination },
    'androidamap://navi?sourceApplication=appname&poiname=工地&lat=30.274150&lon=120.150000&dev=0&style=2',
  ],
  [
    'AMap on Android from another place',
    'Android',
    openAMapNavigation,
    { start, destination },
    'amapuri://route/plan/?sid=BGVIS1&slat=30.153200&slon=120.214400&sname=起点' +
      '&did=BGVIS2&dlat=30.274150&dlon=120.150000&dname=终点&dev=0&t=0',
  ],
  [
    "AMap on iOS from the phone's position",
    'iOS',
    openAMapNavigation,
    { destination },
    'iosamap://navi?sourceApplication=appname&poiname=工地&lat=30.274150&lon=120.150000&dev=0&style=2',
  ],
  [
    'AMap on iOS from another place',
    'iOS',
    openAMapNavigation,
    { start, destination },
    'iosamap://path/?sourceApplication=appname&sid=BGVIS1&slat=30.153200&slon=120.214400&sname=' +
      '&did=BGVIS2&dlat=30.274150&dlon=120.150000&dname=&dev=0&t=0',
  ],
  [
    'Baidu Maps from another place through a waypoint',
    'Android',
    openBaiduMapNavigation,
    { start, waypoints, destination },
    'baidumap://map/direction?origin=name:起点|latlng:30.15320,120.21440&destination=name:工地|latlng:30.27415,120.15000' +
      '&mode=driving&viaPoints={"viaPoints":[{"name":"A","lat":"30.20000","lng":"120.20000"}]}&src=com.quarvel.kro',
  ],
  [
    "Baidu Maps from the phone's position without waypoints",
    'iOS',
    openBaiduMapNavigation,
    { waypoints: [], destination },
    'baidumap://map/direction?destination=name:工地|latlng:30.27415,120.15000&mode=driving&src=com.quarvel.kro',
  ],
])('starts navigation with %s', async (_name, platform, open, route, address) => {
  const phone = usePhone({ platform, apps })
  await open(route)
  const [launched] = phone.calls[0]?.args ?? []
  expect(decodeURI(String(launched))).toBe(address)
  expect(String(launched)).not.toMatch(/["{}|]/)

  phone.fail('appLauncher.launch')
  await expect(open(route)).rejects.toThrow()
})

it('finds an app by its package name or URL scheme, and tells the user if it is missing', async () => {
  const phone = usePhone({ apps: ['com.autonavi.minimap', 'baidumap://'] })
  await checkAMapApp()
  await expect(checkBaiduMapApp()).rejects.toThrow()
  expect(showAlert).toHaveBeenLastCalledWith({
    title: '导航失败',
    message: '您尚未安装百度地图',
    kind: 'error',
    closesAfter: 1000,
  })
  phone.state.platform = 'iOS'
  await checkBaiduMapApp()
  await expect(checkAMapApp()).rejects.toThrow()
})
