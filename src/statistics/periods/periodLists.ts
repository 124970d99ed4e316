import type { RouteName } from '@/config/routeNames'
import { figureKinds } from './figureKinds'
import { figureList } from './figureList'
import type { PeriodList } from './periodList'
import { tripKinds, tripList } from './tripList'

const byRoute = {
  waybillstatisbaseproject: () => figureList(figureKinds().deliveries, 'project'),
  waybillstatisbasecustomer: () => figureList(figureKinds().deliveries, 'customer'),
  mixerwaitstatisbaseproject: () => figureList(figureKinds().waits, 'project'),
  mixerwaitstatisbasecustomer: () => figureList(figureKinds().waits, 'customer'),
  interruptedfeedstatisbaseproject: () => figureList(figureKinds().interruptions, 'project'),
  interruptedfeedstatisbasecustomer: () => figureList(figureKinds().interruptions, 'customer'),
  returnamountstatis: () => figureList(figureKinds().returns, 'project'),
  vehiclestatisbasevehicle: () => tripList(tripKinds.byCar),
  vehiclestatisbasedriver: () => tripList(tripKinds.byDriver),
  oillossstatis: () => tripList(tripKinds.fuel),
} satisfies Partial<Record<RouteName, () => PeriodList>>

/** What the list of a route shows. */
export function periodListOf(route: RouteName | undefined): PeriodList {
  const lists: Partial<Record<RouteName, () => PeriodList>> = byRoute
  return (lists[route ?? 'root'] ?? byRoute.waybillstatisbaseproject)()
}
