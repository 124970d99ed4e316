import { expect, it } from 'vitest'
import { useTestStore } from '@/testing/testStore'
import { useAppStore } from '@/store/modules/app'
import { useOrderStore } from '@/store/modules/order'
import { useProjectStore } from '@/store/modules/project'
import { useRmcmanufacturerStore } from '@/store/modules/rmcmanufacturer'
import type { Order } from '@/store/records/order'
import type { NavRoute, Project } from '@/store/records/project'
import { getMapInitCenter, setMapViewInfo } from './orderRoute'

useTestStore()

const plant = { latitude: 30.15, longitude: 120.21, radius: 300 }
const site = { latitude: 30.25, longitude: 120.3, radius: 150 }
const out: NavRoute = { return: 0, waypoints: [[120.22, 30.16]] }
const back: NavRoute = {
  return: 1,
  waypoints: [
    [120.3, 30.2],
    [120.2, 30.1],
  ],
}

function prepareOrder(navRoutes: NavRoute[] | null, prdTaskGeofence: Order['prdTaskGeofence']): void {
  const tenant = { tenantName: '', geoFence: { center: [120.21, 30.15] as [number, number], radius: 300 } }
  useRmcmanufacturerStore().setRmcmanufacturer({ value: { data: tenant } })
  useOrderStore().setOrderInfo({ value: { data: { contractID: 'A', navRoutes, prdTaskGeofence } as Order } })
  useProjectStore().setProjectInfo({ value: { data: { contractID: 'A', navRoutes: [out] } as Project } })
}
const fence = { center: [120.3, 30.25] as [number, number], radius: 150 }

it('returns the route to the site or back to the plant, with the waypoints for that direction', () => {
  // The type does not allow `null`, but the server may send it.
  prepareOrder([out, JSON.parse('{"return":1,"waypoints":null}'), back, { ...back, waypoints: [[120.1, 30]] }], fence)
  const vehicleLocation = { coordinates: [120.25, 30.2] as [number, number] }
  expect(setMapViewInfo({ isReturning: true, vehicleLocation })).toEqual({
    latitude: 30.2,
    longitude: 120.25,
    src: site,
    dest: plant,
    navRoutes: [
      { name: 'A', longitude: 120.3, latitude: 30.2 },
      { name: 'B', longitude: 120.2, latitude: 30.1 },
      { name: 'C', longitude: 120.1, latitude: 30 },
    ],
    isReturning: true,
  })
  expect(setMapViewInfo({})).toMatchObject({ latitude: undefined, src: plant, dest: site, isReturning: false })
})

it("uses the project's routes only for an order without its own, and reports a missing geofence", () => {
  prepareOrder([], fence)
  expect(setMapViewInfo({}).navRoutes).toEqual([])
  expect(useAppStore().snackbar.visible).toBe(false)
  prepareOrder(null, { center: [], radius: 0 })
  expect(setMapViewInfo({})).toMatchObject({ src: plant, dest: undefined, navRoutes: [{ name: 'A' }] })
  expect(useAppStore().snackbar).toMatchObject({ color: 'error', text: '订单地理围栏未定义' })
  useProjectStore().setProjectInfo({ value: { data: { contractID: 'B', navRoutes: [out] } as Project } })
  expect(setMapViewInfo({}).navRoutes).toEqual([])
})

it('centers maps on the plant, or on the configured region if the plant is unknown', () => {
  expect(getMapInitCenter()).toEqual([120.2, 30.2])
  prepareOrder(null, undefined)
  // The plant's position, converted to the coordinate system of maps.
  const [longitude, latitude] = getMapInitCenter()
  expect(longitude).toBeCloseTo(120.2147, 3)
  expect(latitude).toBeCloseTo(30.1476, 3)
})
