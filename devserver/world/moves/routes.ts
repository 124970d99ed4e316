import { distanceBetween } from '@/util/coordinates'
import type { Place, Project } from '../plantTypes'
import type { World } from '../world'

/** Returns the route of a project's trucks from the plant to the site, or back. */
export function routeOf(world: World, project: Project, back: boolean): Place[] {
  const plant = world.tenants.find(project.tid)?.geoFence.center ?? project.geoFence.center
  const waypoints = project.navRoutes
    .filter((route) => Boolean(route.return) === back)
    .flatMap((route) => route.waypoints)
  const ends: [Place, Place] = back ? [project.geoFence.center, plant] : [plant, project.geoFence.center]
  return [ends[0], ...waypoints, ends[1]]
}

export function kilometres(route: readonly Place[]): number {
  return legsOf(route).reduce((sum, { length }) => sum + length, 0) / 1000
}

/** Returns the position and direction of a truck that has covered a share of its route. */
export function pointAlong(route: readonly Place[], share: number): { place: Place; direction: number } {
  const legs = legsOf(route)
  let left = share * legs.reduce((sum, { length }) => sum + length, 0)
  for (const { from, to, length } of legs) {
    if (left <= length && length > 0) return { place: between(from, to, left / length), direction: bearing(from, to) }
    left -= length
  }
  const last = legs.at(-1)
  return { place: last?.to ?? route[0] ?? [0, 0], direction: last ? bearing(last.from, last.to) : 0 }
}

function legsOf(route: readonly Place[]): { from: Place; to: Place; length: number }[] {
  return route.slice(1).map((to, index) => {
    const from = route[index] ?? to
    return { from, to, length: distanceBetween(pointOf(from), pointOf(to)) }
  })
}

export function pointOf([longitude, latitude]: Place): { longitude: number; latitude: number } {
  return { longitude, latitude }
}

function between(from: Place, to: Place, share: number): Place {
  const part = (at: 0 | 1): number => Number((from[at] + (to[at] - from[at]) * share).toFixed(6))
  return [part(0), part(1)]
}

/** Returns the direction in degrees from north. */
function bearing(from: Place, to: Place): number {
  const east = (to[0] - from[0]) * Math.cos((from[1] * Math.PI) / 180)
  const degrees = (Math.atan2(east, to[1] - from[1]) * 180) / Math.PI
  return Math.round((degrees + 360) % 360)
}
