import { expect, it } from 'vitest'
import type { Point } from '@/util/coordinates'
import { importMaps } from '..'
import { addSiteMarker } from '../mapMarkers'

it('finds routes and places and shows markers without a key for the map service', async () => {
  const element = document.createElement('div')
  const site = { name: '奥体中心二期', address: '杭州市萧山区', position: [120.23, 30.23] as Point }
  const map = await (await importMaps())(element, { center: [120.2, 30.2], zoom: 16, places: [site] })

  const from: Point = [120.2144, 30.1532]
  const route = await map.findRoute(from, site.position, [[120.25, 30.18]])
  expect(route?.points).toEqual([from, [120.25, 30.18], site.position])

  expect(await map.suggestPlaces('奥体')).toEqual([site])
  expect(await map.addressOf([120.231, 30.229])).toBe('杭州市萧山区附近')

  const marker = addSiteMarker(map, site.position)
  expect(element.querySelector('[title="工地"]')).not.toBeNull()
  marker.remove()
  expect(element.querySelector('[title="工地"]')).toBeNull()
  map.dispose()
})

it('fits all markers into a map that is smaller than its margins', async () => {
  const element = document.createElement('div')
  Object.defineProperties(element, { clientWidth: { value: 320 }, clientHeight: { value: 65 } })
  const map = await (await importMaps())(element, { center: [120.2, 30.2], zoom: 10 })
  addSiteMarker(map, [120.2, 30.2])
  addSiteMarker(map, [120.25, 30.2])
  map.fitView()
  const markers = [...element.querySelectorAll('[title="工地"]')].map((mark) =>
    mark.closest<HTMLElement>('.leaflet-marker-icon'),
  )
  const [left = NaN, right = NaN] = markers.map((mark) => parseFloat(mark?.style.left ?? ''))
  expect(left).toBeGreaterThan(0)
  expect(right).toBeGreaterThan(left)
  expect(right).toBeLessThan(320)
  map.dispose()
})
