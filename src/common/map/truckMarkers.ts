import type { MapMarker, WebMap } from '@/platform/map'
import type { CarIcon } from '@/platform/map/icons'
import { addCarMarker, addLabelMarker } from '@/platform/map/mapMarkers'
import type { Point } from '@/util/coordinates'

export interface MapTruck {
  id: string
  /** In the coordinate system of the map, GCJ-02. */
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
export function createTruckUpdater(map: WebMap, onPick: (id: string) => void) {
  const drawnTrucks = new Map<string, DrawnTruck>()

  function draw(truck: MapTruck): DrawnTruck {
    const car = addCarMarker(map, truck.position, truck)
    const label = truck.label ? addLabelMarker(map, truck.position, truck.label) : undefined
    const markers = [car, ...(label ? [label.marker] : [])]
    for (const marker of markers) marker.onTap(() => onPick(truck.id))
    return { truck, markers, car, label: label?.element }
  }

  return (trucks: readonly MapTruck[], chosen?: string): void => {
    const trucksById = new Map(trucks.map((truck) => [truck.id, truck]))
    for (const [id, { truck, markers }] of drawnTrucks) {
      const next = trucksById.get(id)
      if (next?.icon === truck.icon && next.label === truck.label) continue
      for (const marker of markers) marker.remove()
      drawnTrucks.delete(id)
    }
    for (const [id, truck] of trucksById) {
      const drawnTruck = drawnTrucks.get(id) ?? draw(truck)
      for (const marker of drawnTruck.markers) marker.moveTo(truck.position)
      drawnTruck.car.turn(truck.heading ?? 0)
      drawnTruck.label?.classList.toggle('chosen', id === chosen)
      drawnTrucks.set(id, { ...drawnTruck, truck })
    }
  }
}
