import { distanceBetween } from '@/util/coordinates'
import type { LonLat, Project } from '../plantTypes'
import type { World } from '../world'

/** Returns the route of a project's trucks from the plant to the site, or back. */
export function routeOf(world: World, project: Project, isReturn: boolean): LonLat[] {
  const plant = world.tenants.find(project.tid)?.geoFence.center ?? project.geoFence.center
  const waypoints = project.navRoutes
    .filter((route) => Boolean(route.return) === isReturn)
    .flatMap((route) => route.waypoints)
  const ends: [LonLat, LonLat] = isReturn ? [project.geoFence.center, plant] : [plant, project.geoFence.center]
  return [ends[0], ...waypoints, ends[1]]
}

export function getLengthInKm(route: readonly LonLat[]): number {
  return legsOf(route).reduce((sum, { length }) => sum + length, 0) / 1000
}

/** Returns the position and direction of a truck that has covered a share of its route. */
export function locateOnRoute(route: readonly LonLat[], share: number): { location: LonLat; direction: number } {
  const legs = legsOf(route)
  let remaining = share * legs.reduce((sum, { length }) => sum + length, 0)
  for (const { from, to, length } of legs) {
    if (remaining <= length && length > 0)
      return { location: interpolate(from, to, remaining / length), direction: getDirection(from, to) }
    remaining -= length
  }
  const last = legs.at(-1)
  return { location: last?.to ?? route[0] ?? [0, 0], direction: last ? getDirection(last.from, last.to) : 0 }
}

function legsOf(route: readonly LonLat[]): { from: LonLat; to: LonLat; length: number }[] {
  return route.slice(1).map((to, index) => {
    const from = route[index] ?? to
    return { from, to, length: distanceBetween(toPoint(from), toPoint(to)) }
  })
}

export function toPoint([longitude, latitude]: LonLat): { longitude: number; latitude: number } {
  return { longitude, latitude }
}

function interpolate(from: LonLat, to: LonLat, share: number): LonLat {
  const interpolateAxis = (axis: 0 | 1): number => Number((from[axis] + (to[axis] - from[axis]) * share).toFixed(6))
  return [interpolateAxis(0), interpolateAxis(1)]
}

/** Returns the direction in degrees from north. */
function getDirection(from: LonLat, to: LonLat): number {
  const east = (to[0] - from[0]) * Math.cos((from[1] * Math.PI) / 180)
  const degrees = (Math.atan2(east, to[1] - from[1]) * 180) / Math.PI
  return Math.round((degrees + 360) % 360)
}
