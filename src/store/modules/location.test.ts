import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it } from 'vitest'
import { useLocationStore } from './location'

beforeEach(() => setActivePinia(createPinia()))

it.each([
  ['120.1,30.1|120.2,30.2', []],
  ['120.1,30.1|120.2,30.2|120.3,30.3|120.4,30.4', ['A 120.3 30.3', 'B 120.4 30.4']],
])('splits converted points into start, end and route: %s', (locations, route) => {
  const location = useLocationStore()
  location.setResultGPS({ data: { locations }, status: '0' })
  const { src, dest, navRoutes, status } = location.getResultGPS
  expect([src, dest]).toEqual([
    { longitude: '120.1', latitude: '30.1' },
    { longitude: '120.2', latitude: '30.2' },
  ])
  expect(navRoutes.map(({ name, longitude, latitude }) => `${name} ${longitude} ${latitude}`)).toEqual(route)
  expect(status).toBe('0')
})

it('stores a copy of the route, and isReturning defaults to false', () => {
  const location = useLocationStore()
  const point = { latitude: 30, longitude: 120 }
  const route = { ...point, src: { ...point, radius: 50 }, dest: { ...point, radius: 80 }, navRoutes: [] }
  location.setGPS({ ...route, isReturning: true })
  location.setGPS(route)
  location.getGPS.src.radius = 1
  expect(location.getGPS).toMatchObject({ dest: { radius: 80 }, isReturning: false, isPump: false })
  expect(route.src.radius).toBe(50)
})
