import type { RouteName } from '@/config/routeNames'
import { figureKinds } from './figureKinds'
import { figureList } from './figureList'
import type { PeriodList } from './periodList'
import { tripKinds, tripList } from './tripList'

const deliveries = () => figureList(figureKinds().deliveries, 'project')

const lists: Partial<Record<RouteName, () => PeriodList>> = {
  waybillstatisbaseproject: deliveries,
  waybillstatisbasecustomer: () => figureList(figureKinds().deliveries, 'customer'),
  mixerwaitstatisbaseproject: () => figureList(figureKinds().waits, 'project'),
  mixerwaitstatisbasecustomer: () => figureList(figureKinds().waits, 'customer'),
  interruptedfeedstatisbaseproject: () => figureList(figureKinds().interruptions, 'project'),
  interruptedfeedstatisbasecustomer: () => figureList(figureKinds().interruptions, 'customer'),
  returnamountstatis: () => figureList(figureKinds().returns, 'project'),
  vehiclestatisbasevehicle: () => tripList(tripKinds.byCar),
  vehiclestatisbasedriver: () => tripList(tripKinds.byDriver),
  oillossstatis: () => tripList(tripKinds.fuel),
}

export function periodListOf(route: RouteName | undefined): PeriodList {
  const list = (route && lists[route]) || deliveries
  return list()
}
