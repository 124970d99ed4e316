import type { MapTruck } from '@/common/map/truckMarkers'
import type { LoadState } from '@/common/list/usePagedList'
import type { RouteRecord } from '@/flow/steps/map'
import type { WayLeft } from './wayLeft'

/** A truck's way as the navigation map shows it. */
export interface Way {
  /** Missing until it has been fetched. */
  route?: RouteRecord
  /** Which end is the plant. */
  plant: 'src' | 'dest'
  state: LoadState
  retry?: () => Promise<unknown>

  truck?: MapTruck
  /** Its name and speed. */
  title?: string
  /** When the truck was there, once that is long ago. */
  seenAt?: string
  left: WayLeft
}
