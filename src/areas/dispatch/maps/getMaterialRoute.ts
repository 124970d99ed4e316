import { LoadState } from '@/common/page/loadState'
import type { MaterialCar } from '@/store/records/materialReceipt'
import type { Point } from '@/util/coordinates'
import type { NavigationMapData } from './navigationMapData'
import { estimateRemainingTrip } from './remainingTrip'

/** Returns the route between a supplier and the plant. The truck's position is not updated while the map is open. */
export function getMaterialRoute(car: MaterialCar, isReturning: boolean): NavigationMapData {
  // Fields that end in "GPS" are in WGS-84. The others are in the coordinate system of the map.
  const supplier = { longitude: Number(car.srcLonGPS), latitude: Number(car.srcLatGPS), radius: 0 }
  const plant = { longitude: Number(car.destLonGPS), latitude: Number(car.destLatGPS), radius: car.destRadius ?? 0 }
  const [src, dest] = isReturning ? [plant, supplier] : [supplier, plant]
  const position: Point = [Number(car.lon), Number(car.lat)]
  const end: Point = isReturning ? [Number(car.srcLon), Number(car.srcLat)] : [Number(car.destLon), Number(car.destLat)]
  return {
    route: { src, dest, navRoutes: [], isReturning },
    plantEnd: isReturning ? 'src' : 'dest',
    state: LoadState.finished,
    truck: { id: car.plateNumber, icon: 'materialTruck', position },
    title: `${car.plateNumber} - ${car.vec1 ?? 0}公里/小时`,
    remaining: estimateRemainingTrip(position, end, car.vec1),
  }
}
