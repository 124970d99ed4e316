import type { MapTruck } from '@/common/map/truckMarkers'
import type { MixerCar } from '@/store/records/car'
import type { ListQuery } from '@/store/types'
import { toMapPoint } from '@/util/coordinates'

interface FleetTruck {
  carID: string
  code: string
  plateNumber?: string
  driverName?: string
  /** Undefined if the position is unknown. */
  mapTruck?: MapTruck
}

/** Requests all vehicles, but only some of their fields. */
export const FLEET_QUERY: ListQuery & { coordsys: string } = {
  sort: '-createTime',
  limit: -1,
  select: {
    carID: 1,
    code: 1,
    plateNumber: 1,
    onDutyDriverName: 1,
    onDutyDriverMobileNo: 1,
    state: 1,
    dateTime: 1,
    lon: 1,
    lat: 1,
    direction: 1,
    vec1: 1,
  },
  coordsys: 'WGS84',
}

const STATES_WITHOUT_LOAD = ['scst_in', 'scst_suspended', 'scst_returning']

/** Returns all vehicles, sorted by number. */
export function fleetTrucks(mixers: readonly MixerCar[], pumps: readonly MixerCar[]): FleetTruck[] {
  const trucks = [
    ...mixers.map((car) => fleetTruck(car, STATES_WITHOUT_LOAD.includes(car.state) ? 'mixerReturning' : 'mixer')),
    ...pumps.map((car) => fleetTruck(car, 'pump')),
  ]
  return trucks.sort((one, other) => Number(one.code > other.code) - Number(one.code < other.code))
}

function fleetTruck(car: MixerCar, icon: MapTruck['icon']): FleetTruck {
  const { carID, code, plateNumber, onDutyDriverName: driverName, lon, lat, direction } = car
  const mapTruck =
    lon && lat ? { id: carID, label: code, icon, heading: direction, position: toMapPoint([lon, lat]) } : undefined
  return { carID, code, plateNumber, driverName, mapTruck }
}
