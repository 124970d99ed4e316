import type { MapTruck } from '@/common/map/truckMarkers'
import type { LoadState } from '@/common/page/loadState'
import type { RouteRecord } from '@/common/map/orderRoute'
import type { RemainingTrip } from './remainingTrip'

/** Data of the navigation map: the route, and the truck on it. */
export interface NavigationMapData {
  /** Missing until it has been loaded. */
  route?: RouteRecord
  /** Whether the plant is at the start or at the destination of the route. */
  plantEnd: 'src' | 'dest'
  state: LoadState
  retry?: () => Promise<unknown>

  truck?: MapTruck
  /** The truck's name and speed. */
  title?: string
  /** Time of the truck's last position, if that is long ago. */
  seenAt?: string
  remaining: RemainingTrip
}
