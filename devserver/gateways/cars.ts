import { wgs84ToGcj02 } from '@/util/coordinates'
import type { GnssPosition } from '@/store/records/car'
import { listRows } from '../query'
import { GatewayError, route, text, type Route, type SignedInCall } from '../route'
import { isInsidePlant, goOffDuty, goOnDuty, pause, standBy } from '../world/logic/cars'
import { readyTrucks } from '../world/logic/plantSimulation'
import { getMaterialTruckPosition } from '../world/logic/materialReceipts'
import type { Car } from '../world/plantTypes'
import type { User } from '../world/types'
import type { World } from '../world/world'
import { kinds } from './kinds'
import { requireRecord, getPlantRecords } from './plantRecords'
import { detail, list, transition } from './recordRoutes'

export const cars: Route[] = [
  route('GET', 'CAR_URL', (call) =>
    listRows(
      getPlantRecords(call, call.world.cars).map((car) => convertPosition(car, call.query.coordsys)),
      call.query,
      { keywordFields: kinds.cars?.keywordFields },
    ),
  ),
  detail('CAR_URL', 'cars', (car, { query }) => convertPosition(car, query.coordsys)),
  list('CAR_DRIVER_BIND_CARS_URL/:id', 'cars', ({ driverIDs }, { user }) => driverIDs.split(',').includes(user.id)),
  route('GET', 'MIXING_TRUCK_QUEUE_URL', ({ world, session }) => {
    const data = readyTrucks(world, session.tid).map(({ carID, readyTime }) => ({ carID, createTime: readyTime }))
    return { data, total: data.length }
  }),

  route('GET', 'CAR_LAST_GNSS_INFO_URL/:id', (call) => {
    const { world, query } = call
    const car = carOf(call)
    const position = positionOf(car)
    const inside = Number(query.gfcheck) === 1 && { insideBaseGeoFence: isInsidePlant(world, car) }
    return { data: { ...convertPosition(position, query.coordsys), ...inside } }
  }),
  route('GET', 'CAR_LAST_GNSS_INFO_URL2', ({ world, session, query }) => {
    const plate = text(query.vehicleNo)
    const car = world.cars.rows.find(({ tid, plateNumber }) => tid === session.tid && plateNumber === plate)
    const position = car ? positionOf(car) : getMaterialTruckPosition(world, session.tid, plate)
    if (!position) throw new GatewayError('GPS data not found')
    return { data: convertPosition(position, query.coordsys) }
  }),

  duty('driver/on-duty', goOnDuty),
  duty('off-duty', goOffDuty),
  duty('pause', pause),
  duty('stand-by', standBy),

  route('GET', 'COORDINATE_CONVERT_URL', ({ query }) => {
    const locations = text(query.locations).split('|').map(toBaidu).join('|')
    return { data: { locations }, status: '1' }
  }),
]

function duty(verb: string, change: (world: World, car: Car, user: User) => void): Route {
  return transition(`MIXING_TRUCK_URL/${verb}`, 'cars', ({ world, user }, car) => change(world, car, user))
}

function carOf(call: SignedInCall): Car {
  return requireRecord(call, call.world.cars, { refusal: 'vehicle not found' })
}

function positionOf(car: Car): GnssPosition & { carNo: string } {
  const { lon, lat, direction, vec1, dateTime, code, state } = car
  if (lon === undefined || lat === undefined) throw new GatewayError('GPS data not found')
  return { lon, lat, direction, vec1, dateTime, code, carNo: code, state }
}

/** Converts the record's position to the coordinate system of the caller's map. */
function convertPosition<T extends Pick<Car, 'lon' | 'lat'>>(record: T, system: unknown): T {
  if (system !== 'GCJ02' || record.lon === undefined || record.lat === undefined) return record
  const { longitude, latitude } = wgs84ToGcj02(record.lon, record.lat)
  return { ...record, lon: Number(longitude), lat: Number(latitude) }
}

/**
 * Converts a GPS position (WGS-84) to Baidu's coordinate system, which is shifted from GCJ-02. The app requests no
 * other conversion.
 */
function toBaidu(point: string): string {
  const [longitude = '', latitude = ''] = point.split(',')
  if (!Number(longitude) || !Number(latitude)) throw new GatewayError('locations error')
  const map = wgs84ToGcj02(longitude, latitude)
  const [x, y] = [Number(map.longitude), Number(map.latitude)]
  const length = Math.hypot(x, y) + 0.00002 * Math.sin(y * BAIDU_PI)
  const angle = Math.atan2(y, x) + 0.000003 * Math.cos(x * BAIDU_PI)
  return [length * Math.cos(angle) + 0.0065, length * Math.sin(angle) + 0.006].map((value) => value.toFixed(6)).join()
}

const BAIDU_PI = (Math.PI * 3000) / 180
