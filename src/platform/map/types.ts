import type { Point } from '@/util/coordinates'

/**
 * A map on a screen. All points use the map's own coordinate system, GCJ-02. If the connection is lost, searches for
 * routes, places and addresses stay pending, because the map service doesn't report connection errors.
 */
export interface WebMap {
  addMarker(options: MarkerOptions): MapMarker
  addCircle(options: CircleOptions): MapOverlay
  addLine(options: LineOptions): MapOverlay
  /** Returns a driving route through the waypoints in their order, or null if the map service finds none or fails. */
  findRoute(from: Point, to: Point, waypoints?: readonly Point[]): Promise<MapRoute | null>
  /** Suggests places for the keyword, best match first. */
  suggestPlaces(keyword: string): Promise<MapSuggestion[]>
  /**
   * Returns the places that share a suggested name. Call this only when the user taps a suggestion, not while they
   * type. The map service's daily limit for these searches is hundreds of times lower than for suggestions.
   */
  findPlaces(suggestion: MapSuggestion): Promise<MapPlace[]>
  /** Returns an empty string if the address is unknown. */
  addressOf(point: Point): Promise<string>
  onTap(handler: (point: Point) => void): void
  show(center: Point, zoom?: number): void
  /** Brings everything that was added into view. */
  fitView(): void
  dispose(): void
}

export interface MapOptions {
  center: Point
  /** From 3, a continent, to 18, a building. */
  zoom: number
  /** Additional places that the local map can find. Only tests set them. */
  places?: readonly MapPlace[]
}

export interface MapPlace {
  name: string
  address: string
  position: Point
}

/** A place, or a name that several places share. Such a name has no position. */
export interface MapSuggestion extends Omit<MapPlace, 'position'> {
  position?: Point
  /** Code of the district that the name belongs to. */
  area?: string
}

export interface MapRoute {
  points: Point[]
  /** False for a straight line that ignores the roads. */
  onRoads: boolean
}

export interface MapOverlay {
  remove(): void
}

export interface MapMarker extends MapOverlay {
  moveTo(position: Point): void
  /** Degrees from north. */
  turn(heading: number): void
  onTap(handler: () => void): void
  onDragged(handler: (position: Point) => void): void
}

export interface MarkerOptions {
  position: Point
  element: HTMLElement
  /** The pixel of the element that marks the position. */
  anchor: [x: number, y: number]
  title?: string
  heading?: number
  draggable?: boolean
}

export interface CircleOptions {
  center: Point
  /** Metres. */
  radius: number
  line: LineStyle
  fill: { color: string; opacity: number }
}

export interface LineOptions {
  points: readonly Point[]
  line: LineStyle
}

export interface LineStyle {
  color: string
  opacity: number
  /** Pixels. */
  weight: number
}
