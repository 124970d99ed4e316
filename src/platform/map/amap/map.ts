import { Settings } from '@/config/settings'
import type { Point } from '@/util/coordinates'
import { DebugLog } from '@/util/debugLog'
import { prepareMarker, turnMarker } from '../markerElement'
import type { LineStyle, MapMarker, MapOptions, MapOverlay, MarkerOptions, WebMap } from '../types'
import type { AMapApi, AMapMap, AMapOverlay, SearchCallback, LngLat } from './api'
import { funcLoadAmap } from './script'

/** The policy for the cheapest route. Newer versions of the service have no name for this number. */
const LEAST_FEE = 1

export async function createMap(element: HTMLElement, { center, zoom }: MapOptions): Promise<WebMap> {
  const service = await funcLoadAmap()
  const map = new service.Map(element, { resizeEnable: true, zoom, center })
  const { region } = Settings

  const size = () => [element.clientWidth, element.clientHeight].join()
  let fittedSize = ''
  // The app may call `fitView` before the service notices that the map has a new size. Then fit the view again.
  map.on('resize', () => {
    if (size() === fittedSize) map.setFitView()
    fittedSize = ''
  })

  return {
    addMarker: (options) => addMarker(service, map, options),
    addCircle: ({ center, radius, line, fill }) =>
      addOverlay(
        map,
        new service.Circle({
          center,
          radius,
          ...toLineOptions(line),
          fillColor: fill.color,
          fillOpacity: fill.opacity,
        }),
      ),
    addLine: ({ points, line }) => addOverlay(map, new service.Polyline({ path: [...points], ...toLineOptions(line) })),

    findRoute(from, to, waypoints = []) {
      const { province, city, avoidedRoad } = region
      const planner = new service.Driving({ policy: LEAST_FEE, province, city })
      planner.setAvoidRoad(avoidedRoad)
      return new Promise((resolve) => {
        planner.search(from, to, { waypoints: [...waypoints] }, (status, result) => {
          const route = status === 'complete' ? result.routes?.[0] : undefined
          if (!route) DebugLog.log(`The map service finds no route: ${String(result)}`)
          resolve(route ? { points: route.steps.flatMap(({ path }) => path.map(toPoint)), onRoads: true } : null)
        })
      })
    },
    async suggestPlaces(keyword) {
      const Suggestions = service.AutoComplete ?? service.Autocomplete
      const search = new Suggestions({ city: region.searchCity, citylimit: true })
      const response = await callService(search.search.bind(search), keyword)
      // The service returns an empty array in place of an empty text. `join` converts it.
      return (response?.tips ?? []).map(({ name, district, address, adcode, location }) => ({
        name,
        address: [district, address].join(''),
        position: location ? toPoint(location) : undefined,
        area: [adcode].join(''),
      }))
    },
    async findPlaces({ name, area }) {
      const search = new service.PlaceSearch({ city: area || region.searchCity, citylimit: true })
      const response = await callService(search.search.bind(search), name)
      return (response?.poiList?.pois ?? []).flatMap(({ name, address, location }) =>
        location ? [{ name, address: [address].join(''), position: toPoint(location) }] : [],
      )
    },
    async addressOf(point) {
      const geocoder = new service.Geocoder({ city: region.searchCity })
      const response = await callService(geocoder.getAddress.bind(geocoder), point)
      return (response?.info === 'OK' && response.regeocode?.formattedAddress) || ''
    },

    onTap: (handler) => map.on('click', ({ lnglat }) => handler(toPoint(lnglat))),
    show: (center, zoom) => (zoom ? map.setZoomAndCenter(zoom, center) : map.setCenter(center)),
    fitView() {
      fittedSize = size()
      map.setFitView()
    },
    dispose: () => map.destroy(),
  }
}

/** Returns the response of the service, or undefined if it finds nothing. Rejects if the search fails. */
function callService<Q, T>(search: (input: Q, done: SearchCallback<T>) => void, input: Q): Promise<T | undefined> {
  return new Promise((resolve, reject) => {
    search(input, (status, result) => {
      if (status === 'error') reject(new Error(`The map service has failed: ${String(result)}`))
      else resolve(status === 'complete' ? result : undefined)
    })
  })
}

function addMarker(service: AMapApi, map: AMapMap, options: MarkerOptions): MapMarker {
  const { position, element, anchor, draggable } = options
  prepareMarker(options)
  const offset = new service.Pixel(-anchor[0], -anchor[1])
  const marker = new service.Marker({ position, content: element, offset, draggable })
  return {
    ...addOverlay(map, marker),
    moveTo: (place) => marker.setPosition(place),
    turn: (heading) => turnMarker(element, heading),
    onTap: (handler) => marker.on('click', handler),
    onDragged: (handler) => marker.on('dragend', () => handler(toPoint(marker.getPosition()))),
  }
}

function addOverlay(map: AMapMap, drawing: AMapOverlay): MapOverlay {
  drawing.setMap(map)
  return { remove: () => drawing.setMap(null) }
}

function toLineOptions({ color, opacity, weight }: LineStyle) {
  return { strokeColor: color, strokeOpacity: opacity, strokeWeight: weight, bubble: true }
}

function toPoint(place: LngLat): Point {
  return [place.getLng(), place.getLat()]
}
