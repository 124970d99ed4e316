import { distanceBetween, type Coordinates } from '@/util/coordinates'

export type GpsPosition = Coordinates<number>

/** Returns the speed between two positions, in kilometres per hour. */
export function speedBetween(from: GpsPosition, to: GpsPosition, seconds: number): number {
  return (distanceBetween(from, to) / seconds) * 3.6
}

/** Returns the direction from one position to the other, in degrees clockwise from north. */
export function bearingBetween(from: GpsPosition, to: GpsPosition): number {
  const [fromLatitude, toLatitude] = [radians(from.latitude), radians(to.latitude)]
  const longitudeChange = radians(to.longitude - from.longitude)
  const angle = Math.atan2(
    Math.sin(longitudeChange) * Math.cos(toLatitude),
    Math.cos(fromLatitude) * Math.sin(toLatitude) -
      Math.sin(fromLatitude) * Math.cos(toLatitude) * Math.cos(longitudeChange),
  )
  return ((angle * 180) / Math.PI + 360) % 360
}

function radians(degrees: number): number {
  return (degrees * Math.PI) / 180
}
