import type { RouteName } from '@/config/routeNames'
import { deliveryKinds } from './deliveryKinds'
import { deliveryList } from './deliveryList'
import type { PeriodList } from './periodList'
import { tripKinds, tripList } from './tripList'

const volumesByProject = () => deliveryList(deliveryKinds().volumes, 'project')

const lists: Partial<Record<RouteName, () => PeriodList>> = {
  waybillstatisbaseproject: volumesByProject,
  waybillstatisbasecustomer: () => deliveryList(deliveryKinds().volumes, 'customer'),
  mixerwaitstatisbaseproject: () => deliveryList(deliveryKinds().waits, 'project'),
  mixerwaitstatisbasecustomer: () => deliveryList(deliveryKinds().waits, 'customer'),
  interruptedfeedstatisbaseproject: () => deliveryList(deliveryKinds().interruptions, 'project'),
  interruptedfeedstatisbasecustomer: () => deliveryList(deliveryKinds().interruptions, 'customer'),
  returnamountstatis: () => deliveryList(deliveryKinds().returns, 'project'),
  vehiclestatisbasevehicle: () => tripList(tripKinds.byCar),
  vehiclestatisbasedriver: () => tripList(tripKinds.byDriver),
  oillossstatis: () => tripList(tripKinds.fuel),
}

export function periodListOf(route: RouteName | undefined): PeriodList {
  const list = (route && lists[route]) || volumesByProject
  return list()
}
