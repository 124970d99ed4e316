import type { MapTruck } from './truckMarkers'
import type { GnssPosition } from '@/store/records/car'

/** Codes for "returning": positions use a different one than trucks. */
const RETURNING = ['returning', 'scst_returning']

/** Converts a truck's last known position for the map. It must have been requested in the map's coordinates, GCJ-02. */
export function toMapTruck({ lon, lat, direction, state = '' }: GnssPosition): MapTruck {
  const icon = RETURNING.includes(state) ? 'mixerReturning' : 'mixer'
  return { id: 'truck', position: [lon, lat], icon, heading: direction }
}

export function speedTitle({ code = '', vec1 = 0 }: GnssPosition): string {
  return `${code}号 - ${vec1}公里/小时`
}
