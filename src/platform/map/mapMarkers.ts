import type { Point } from '@/util/coordinates'
import { MapIcons, type CarIcon } from './icons'
import type { MapMarker, MapOverlay, WebMap } from './types'

export function addPlantMarker(map: WebMap, position: Point, title = '厂商'): MapMarker {
  return map.addMarker({ position, element: createIcon(MapIcons.plant), anchor: [12, 34], title })
}

export function addSiteMarker(map: WebMap, position: Point, draggable = false): MapMarker {
  return map.addMarker({ position, element: createIcon(MapIcons.site), anchor: [12, 34], title: '工地', draggable })
}

/** Marks the phone's position. */
export function addUserMarker(map: WebMap, position: Point): MapMarker {
  return map.addMarker({ position, element: createIcon(MapIcons.me), anchor: [12, 34], title: '我' })
}

export function addCarMarker(
  map: WebMap,
  position: Point,
  car: { icon: CarIcon; heading?: number; label?: string },
): MapMarker {
  const { icon, heading, label: title = '车辆' } = car
  return map.addMarker({ position, element: createIcon(MapIcons[icon]), anchor: [14, 21], title, heading })
}

/** Shows a text above a truck. */
export function addLabelMarker(
  map: WebMap,
  position: Point,
  text: string,
): { marker: MapMarker; element: HTMLElement } {
  const element = document.createElement('span')
  element.className = 'kro-map-label'
  element.textContent = text
  const container = document.createElement('div')
  container.append(element)
  return { marker: map.addMarker({ position, element: container, anchor: [0, 0] }), element }
}

/** The radius is in metres. */
export function addGeofenceCircle(map: WebMap, center: Point, radius: number): MapOverlay {
  return map.addCircle({
    center,
    radius,
    line: { color: '#3366FF', opacity: 0.2, weight: 3 },
    fill: { color: '#FFA500', opacity: 0.35 },
  })
}

export function addRouteLine(map: WebMap, points: readonly Point[]): MapOverlay {
  return map.addLine({ points, line: { color: '#1f6feb', opacity: 0.75, weight: 6 } })
}

/** Only for the app's own icons, because the text is inserted as HTML. */
function createIcon(svg: string): HTMLElement {
  const element = document.createElement('div')
  element.innerHTML = svg
  return element
}
