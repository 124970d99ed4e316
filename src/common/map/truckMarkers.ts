import type { MapMarker, WebMap } from '@/platform/map'
import type { CarIcon } from '@/platform/map/icons'
import { addCarMarker, addLabelMarker } from '@/platform/map/mapMarkers'
import type { Point } from '@/util/coordinates'

export interface MapTruck {
  id: string
  /** In the map's own system, GCJ-02. */
  position: Point
  icon: CarIcon
  /** Degrees from north. */
  heading?: number
  /** Text above the truck. */
  label?: string
}

interface DrawnTruck {
  truck: MapTruck
  markers: MapMarker[]
  car: MapMarker
  label?: HTMLElement
}

/** Returns a function that updates the trucks on a map to match a list. */
export function truckMarkers(map: WebMap, pick: (id: string) => void) {
  const drawn = new Map<string, DrawnTruck>()

  function draw(truck: MapTruck): DrawnTruck {
    const car = addCarMarker(map, truck.position, truck)
    const label = truck.label ? addLabelMarker(map, truck.position, truck.label) : undefined
    const markers = [car, ...(label ? [label.marker] : [])]
    for (const marker of markers) marker.onTap(() => pick(truck.id))
    return { truck, markers, car, label: label?.element }
  }

  return (trucks: readonly MapTruck[], chosen?: string): void => {
    const wanted = new Map(trucks.map((truck) => [truck.id, truck]))
    for (const [id, { truck, markers }] of drawn) {
      const next = wanted.get(id)
      if (next?.icon === truck.icon && next.label === truck.label) continue
      for (const marker of markers) marker.remove()
      drawn.delete(id)
    }
    for (const [id, truck] of wanted) {
      const shown = drawn.get(id) ?? draw(truck)
      for (const marker of shown.markers) marker.moveTo(truck.position)
      shown.car.turn(truck.heading ?? 0)
      shown.label?.classList.toggle('chosen', id === chosen)
      drawn.set(id, { ...shown, truck })
    }
  }
}
