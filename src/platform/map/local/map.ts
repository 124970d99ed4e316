import L from 'leaflet'
import 'leaflet/dist/leaflet.css'
import { distanceBetweenPoints, type Point } from '@/util/coordinates'
import { prepareMarker, turnMarker } from '../markerElement'
import type { LineStyle, MapMarker, MapOptions, MapOverlay, MapPlace, MarkerOptions, WebMap } from '../types'
import { addBaseLayer } from './baseLayer'
import { REGION_PLACES } from './places'

const MARGIN = 40
const LABEL_HEIGHT = 14
const MAX_FIT_ZOOM = 16

/** Creates a map without an external service: a plain background, straight routes and a few known places. */
export async function createMap(element: HTMLElement, options: MapOptions): Promise<WebMap> {
  const places = [...(options.places ?? []), ...REGION_PLACES]
  const map = L.map(element, {
    center: toLatLng(options.center),
    zoom: options.zoom,
    minZoom: 3,
    maxZoom: 18,
    // With fine zoom steps, `fitView` can fill the view.
    zoomSnap: 0.25,
    zoomControl: false,
    // If the user leaves the screen early, an animation would end after the map has been removed.
    zoomAnimation: false,
    attributionControl: false,
  })
  addBaseLayer(map)
  const overlays = L.featureGroup().addTo(map)
  const resizeObserver = new ResizeObserver(() => map.invalidateSize({ pan: false }))
  resizeObserver.observe(element)

  return {
    addMarker: (marker) => addMarker(overlays, marker),
    addCircle: ({ center, radius, line, fill }) =>
      addOverlay(
        overlays,
        L.circle(toLatLng(center), { radius, ...line, fillColor: fill.color, fillOpacity: fill.opacity }),
      ),
    addLine: ({ points, line }) => addOverlay(overlays, L.polyline(points.map(toLatLng), lineOptions(line))),

    findRoute: async (from, to, waypoints = []) => ({ points: [from, ...waypoints, to], onRoads: false }),
    suggestPlaces: async (keyword) => places.filter(({ name, address }) => `${address}${name}`.includes(keyword)),
    findPlaces: async (suggestion) => places.filter(({ name }) => name === suggestion.name),
    addressOf: async (point) => `${findNearest(places, point)?.address ?? ''}附近`,

    onTap: (handler) => void map.on('click', ({ latlng }) => handler(toPoint(latlng))),
    show: (center, zoom) => void map.setView(toLatLng(center), zoom),
    fitView() {
      // The map may just have been resized.
      map.invalidateSize({ pan: false })
      const bounds = overlays.getBounds()
      // On a small phone, the two margins could be larger than the map.
      const { x, y } = map.getSize().divideBy(3)
      const side = Math.min(x, MARGIN)
      // Markers and their labels are drawn above their positions.
      const paddingTopLeft: L.PointTuple = [side, Math.min(y, MARGIN + LABEL_HEIGHT)]
      const paddingBottomRight: L.PointTuple = [side, Math.min(y, MARGIN) / 2]
      if (bounds.isValid()) map.fitBounds(bounds, { paddingTopLeft, paddingBottomRight, maxZoom: MAX_FIT_ZOOM })
    },
    dispose() {
      resizeObserver.disconnect()
      map.remove()
    },
  }
}

function addMarker(overlays: L.FeatureGroup, options: MarkerOptions): MapMarker {
  const { position, element, anchor, title, draggable } = options
  prepareMarker(options)
  const icon = L.divIcon({ html: element, className: '', iconSize: undefined, iconAnchor: anchor })
  // A label above a truck has no title and can't get the focus, because the truck itself can.
  const marker = L.marker(toLatLng(position), { icon, draggable, keyboard: title !== undefined })
  return {
    ...addOverlay(overlays, marker),
    moveTo: (place) => void marker.setLatLng(toLatLng(place)),
    turn: (heading) => turnMarker(element, heading),
    onTap: (handler) => void marker.on('click', handler),
    onDragged: (handler) => void marker.on('dragend', () => handler(toPoint(marker.getLatLng()))),
  }
}

function addOverlay(overlays: L.FeatureGroup, layer: L.Layer): MapOverlay {
  overlays.addLayer(layer)
  return { remove: () => void overlays.removeLayer(layer) }
}

function lineOptions(line: LineStyle): L.PolylineOptions {
  return { ...line, smoothFactor: 0.5 }
}

function findNearest(places: readonly MapPlace[], point: Point): MapPlace | undefined {
  const distance = ({ position }: MapPlace) => distanceBetweenPoints(point, position)
  return [...places].sort((first, second) => distance(first) - distance(second))[0]
}

function toLatLng([longitude, latitude]: Point): L.LatLngTuple {
  return [latitude, longitude]
}

/** Six decimals are accurate to about 10 cm. */
function toPoint({ lng, lat }: L.LatLng): Point {
  return [Number(lng.toFixed(6)), Number(lat.toFixed(6))]
}
