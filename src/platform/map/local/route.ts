import { metresBetween, type Point } from '@/util/coordinates'
import type { MapRoute } from '../types'

const PIECES = 16
/** How far the route leaves the straight line, as a part of its length. */
const BEND = 0.12

/** A gently bent line through the points, because the local map knows no roads. */
export function gentleRoute(stops: readonly Point[]): MapRoute {
  const points = stops.flatMap((stop, at) => bend(stops[at - 1] ?? stop, stop))
  const distance = points.reduce((sum, point, at) => sum + metresBetween(points[at - 1] ?? point, point), 0)
  return { points, distance: Math.round(distance), onRoads: false }
}

function bend(from: Point, to: Point): Point[] {
  const [east, north] = [to[0] - from[0], to[1] - from[1]]
  if (!east && !north) return [to]
  return Array.from({ length: PIECES }, (_, at) => {
    const part = (at + 1) / PIECES
    const aside = BEND * Math.sin(Math.PI * part)
    return [from[0] + part * east - aside * north, from[1] + part * north + aside * east]
  })
}
