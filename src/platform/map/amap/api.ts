import type { Point } from '@/util/coordinates'

/** Types for the parts of the map service that the app uses, for its versions 1.4 and 2.0. */
export interface AMapApi {
  Map: new (element: HTMLElement, options: { resizeEnable: boolean; zoom: number; center: Point }) => AMapMap
  Marker: new (options: { position: Point; content: HTMLElement; offset: object; draggable?: boolean }) => AMapMarker
  Circle: new (options: { center: Point; radius: number } & ShapeStyle) => AMapOverlay
  Polyline: new (options: { path: Point[] } & ShapeStyle) => AMapOverlay
  Pixel: new (x: number, y: number) => object
  Driving: new (options: { policy: number; province: string; city: string }) => {
    setAvoidRoad(road: string): void
    search(from: Point, to: Point, options: { waypoints: Point[] }, done: SearchCallback<DrivingResult>): void
  }
  Autocomplete: Suggestions
  /** The name in version 2.0. */
  AutoComplete?: Suggestions
  PlaceSearch: new (options: Region) => {
    search(name: string, done: SearchCallback<{ poiList?: { pois: Poi[] } }>): void
  }
  Geocoder: new (options: { city: string }) => {
    getAddress(position: Point, done: SearchCallback<{ info: string; regeocode?: { formattedAddress: string } }>): void
  }
}

interface Region {
  /** The name of a city, or the code of one of its districts. */
  city: string
  citylimit: boolean
}

type Suggestions = new (options: Region) => {
  search(keyword: string, done: SearchCallback<{ tips?: Tip[] }>): void
}

export interface AMapMap {
  on(event: 'click', handler: (event: { lnglat: LngLat }) => void): void
  on(event: 'resize', handler: () => void): void
  setCenter(center: Point): void
  setZoomAndCenter(zoom: number, center: Point): void
  setFitView(): void
  destroy(): void
}

export interface LngLat {
  getLng(): number
  getLat(): number
}

export interface AMapOverlay {
  setMap(map: AMapMap | null): void
}

interface AMapMarker extends AMapOverlay {
  setPosition(position: Point): void
  getPosition(): LngLat
  on(event: 'click' | 'dragend', handler: () => void): void
}

interface ShapeStyle {
  strokeColor: string
  strokeOpacity: number
  strokeWeight: number
  fillColor?: string
  fillOpacity?: number
  /** Passes taps through to the map. */
  bubble: boolean
}

export type SearchCallback<T> = (status: 'complete' | 'error' | 'no_data', result: T) => void

interface DrivingResult {
  routes?: { steps: { path: LngLat[] }[] }[]
}

interface Poi {
  name: string
  /** The service sends an empty array instead of an empty text. */
  address: string | []
  location?: LngLat | ''
}

/** A suggestion for a search text. It has no location if several places share its name. */
interface Tip extends Poi {
  /** Province, city and district. Like `address`, an empty array instead of an empty text. */
  district: string | []
  /** The code of the district, or an empty array. */
  adcode: string | []
}
