export interface Fix {
  longitude: number
  latitude: number
}

const EARTH_RADIUS_M = 6_378_137
const radians = (degrees: number) => (degrees * Math.PI) / 180

/** Speed between two positions, in kilometres per hour. */
export function speedBetween(from: Fix, to: Fix, seconds: number): number {
  const [north, south] = [radians(from.latitude), radians(to.latitude)]
  const across = Math.sin(radians(to.longitude - from.longitude) / 2)
  const along = Math.sin((north - south) / 2)
  const metres = 2 * EARTH_RADIUS_M * Math.asin(Math.sqrt(along ** 2 + Math.cos(north) * Math.cos(south) * across ** 2))
  return (metres / seconds) * 3.6
}

/** Direction in degrees clockwise from north. */
export function bearingBetween(from: Fix, to: Fix): number {
  const [start, end] = [radians(from.latitude), radians(to.latitude)]
  const turn = radians(to.longitude - from.longitude)
  const angle = Math.atan2(
    Math.sin(turn) * Math.cos(end),
    Math.cos(start) * Math.sin(end) - Math.sin(start) * Math.cos(end) * Math.cos(turn),
  )
  return ((angle * 180) / Math.PI + 360) % 360
}
