/** Degrees, as a number or a decimal text. */
export type Degrees = number | string

export interface Coordinates<D extends Degrees = Degrees> {
  latitude: D
  longitude: D
}

/** Krasovsky's ellipsoid of 1940: semi-major axis in metres, first eccentricity squared. */
const AXIS = 6378245
const ECCENTRICITY_SQUARED = 0.006693421622965943
/** Radius of the sphere that web maps use for distances, in metres. */
const EARTH_RADIUS = 6378137

const { PI, abs, cos, sin, sqrt } = Math

/**
 * Returns whether a GPS position is in the rectangle around China. Maps of China use a coordinate system of their own.
 */
export function isInChina(longitude: Degrees, latitude: Degrees): boolean {
  const [lon, lat] = [Number(longitude), Number(latitude)]
  return lon >= 72.004 && lon <= 137.8347 && lat >= 0.8293 && lat <= 55.8271
}

/** Converts a GPS position (WGS-84) to the map's system (GCJ-02). Outside China both are the same. */
export function wgs84ToGcj02(longitude: Degrees, latitude: Degrees): Coordinates {
  if (!isInChina(longitude, latitude)) return { latitude, longitude }
  const lon = Number(longitude)
  const lat = Number(latitude)
  const offset = offsetAt(lon, lat)
  return { latitude: (lat + offset.lat).toFixed(6), longitude: (lon + offset.lon).toFixed(6) }
}

/**
 * Converts GCJ-02 to WGS-84. The offset is only defined for WGS-84 positions, so it's approximated in two steps. Points
 * outside China are shifted, too.
 */
export function gcj02ToWgs84(longitude: Degrees, latitude: Degrees): Coordinates<string> {
  const lon = Number(longitude)
  const lat = Number(latitude)
  const first = offsetAt(lon, lat)
  const second = offsetAt(lon - first.lon, lat - first.lat)
  return { latitude: (lat - second.lat).toFixed(6), longitude: (lon - second.lon).toFixed(6) }
}

export type Point = [longitude: number, latitude: number]

/** Converts a position from the phone or the servers to a point on the map. */
export function toMapPoint([longitude, latitude]: readonly [Degrees, Degrees]): Point {
  const converted = wgs84ToGcj02(longitude, latitude)
  return [Number(converted.longitude), Number(converted.latitude)]
}

/** Returns the center of a geofence as a point on the map, or undefined if there is none. */
export function fenceCenter(fence: { center?: readonly number[] } | undefined): Point | undefined {
  const [longitude, latitude] = fence?.center ?? []
  return longitude === undefined || latitude === undefined ? undefined : toMapPoint([longitude, latitude])
}

/** Converts points on the map to the system that the servers use. */
export function gcj02ListToWgs84(points: readonly Point[]): Point[] {
  return points.map(([longitude, latitude]) => {
    const converted = gcj02ToWgs84(longitude, latitude)
    return [Number(converted.longitude), Number(converted.latitude)]
  })
}

/** Returns the distance in metres. Both positions must use the same coordinate system. */
export function distanceBetween(a: Coordinates, b: Coordinates): number {
  const north = radians(b.latitude) - radians(a.latitude)
  const east = radians(b.longitude) - radians(a.longitude)
  const haversine = sin(north / 2) ** 2 + cos(radians(a.latitude)) * cos(radians(b.latitude)) * sin(east / 2) ** 2
  return 2 * EARTH_RADIUS * Math.asin(sqrt(haversine))
}

/** Does the same as `distanceBetween`, for points on the map. */
export function distanceBetweenPoints(from: Point, to: Point): number {
  return distanceBetween({ longitude: from[0], latitude: from[1] }, { longitude: to[0], latitude: to[1] })
}

/** Returns the metres from a point to the nearest place on a line. Ignores the curvature of the earth. */
export function distanceToLine(point: Point, line: readonly Point[]): number {
  const metresPerLatitude = radians(1) * EARTH_RADIUS
  const metresPerLongitude = metresPerLatitude * cos(radians(point[1]))
  // The corners of the line in metres, relative to the point.
  const corners = line.map(([lon, lat]) => ({
    x: (lon - point[0]) * metresPerLongitude,
    y: (lat - point[1]) * metresPerLatitude,
  }))
  const distances = corners.map((end, index) => {
    const start = corners[index - 1] ?? end
    const [x, y] = [end.x - start.x, end.y - start.y]
    // The nearest place on this segment, from 0 at its start to 1 at its end.
    const projection = -(start.x * x + start.y * y) / (x * x + y * y || 1)
    const fraction = Math.min(1, Math.max(0, projection))
    return Math.hypot(start.x + fraction * x, start.y + fraction * y)
  })
  return Math.min(...distances)
}

function radians(degrees: Degrees): number {
  return (Number(degrees) * PI) / 180
}

/** Returns the difference between GCJ-02 and WGS-84 at a point, in degrees. */
function offsetAt(lon: number, lat: number): { lon: number; lat: number } {
  const x = lon - 105
  const y = lat - 35
  const ripple = 20 * sin(6 * PI * x) + 20 * sin(2 * PI * x)
  const north =
    -100 +
    2 * x +
    3 * y +
    0.2 * y * y +
    0.1 * x * y +
    0.2 * sqrt(abs(x)) +
    ((ripple + 20 * sin(PI * y) + 40 * sin((PI * y) / 3) + 160 * sin((PI * y) / 12) + 320 * sin((PI * y) / 30)) * 2) / 3
  const east =
    300 +
    x +
    2 * y +
    0.1 * x * x +
    0.1 * x * y +
    0.1 * sqrt(abs(x)) +
    ((ripple + 20 * sin(PI * x) + 40 * sin((PI * x) / 3) + 150 * sin((PI * x) / 12) + 300 * sin((PI * x) / 30)) * 2) / 3
  const ellipsoidTerm = 1 - ECCENTRICITY_SQUARED * sin(radians(lat)) ** 2
  // Metres per radian of latitude and of longitude at this point.
  const northRadius = (AXIS * (1 - ECCENTRICITY_SQUARED)) / (ellipsoidTerm * sqrt(ellipsoidTerm))
  const eastRadius = (AXIS / sqrt(ellipsoidTerm)) * cos(radians(lat))
  return { lat: (north * 180) / (northRadius * PI), lon: (east * 180) / (eastRadius * PI) }
}
