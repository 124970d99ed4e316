import type { MapTruck } from './truckMarkers'
import type { GnssPosition } from '@/store/records/car'

/** On its way back; positions have a word of their own for it. */
const RETURNING = ['returning', 'scst_returning']

/** A truck where it was last seen. */
export function truckAt({ lon, lat, direction, state = '' }: GnssPosition): MapTruck {
  const icon = RETURNING.includes(state) ? 'mixerReturning' : 'mixer'
  return { id: 'truck', position: [lon, lat], icon, heading: direction }
}

export function speedTitle({ code = '', vec1 = 0 }: GnssPosition): string {
  return `${code}号 - ${vec1}公里/小时`
}
