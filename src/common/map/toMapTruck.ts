import type { MapTruck } from './truckMarkers'
import type { GnssPosition } from '@/store/records/car'

/** Both words mean "on the way back": positions use another one than trucks. */
const RETURNING = ['returning', 'scst_returning']

/** A truck at its last known position. */
export function toMapTruck({ lon, lat, direction, state = '' }: GnssPosition): MapTruck {
  const icon = RETURNING.includes(state) ? 'mixerReturning' : 'mixer'
  return { id: 'truck', position: [lon, lat], icon, heading: direction }
}

export function speedTitle({ code = '', vec1 = 0 }: GnssPosition): string {
  return `${code}号 - ${vec1}公里/小时`
}
