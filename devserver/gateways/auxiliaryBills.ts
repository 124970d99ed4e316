import type { Route, SignedInCall } from '../route'
import type { AuxiliaryBill } from '../world/plantTypes'
import { list, transition, now } from './recordRoutes'

const isDriver = ({ driverID }: AuxiliaryBill, { user }: SignedInCall): boolean => driverID === user.id
const setUpdateTime = (call: SignedInCall): Partial<AuxiliaryBill> => ({ updateTime: now(call) })

/** Tasks of drivers besides their waybills, such as washing the truck. */
export const auxiliaryBills: Route[] = [
  list('AUXILIARY_TASKS_URL', 'auxiliaryBills'),
  transition('AUXILIARY_TASKS_START_URL', 'auxiliaryBills', {
    from: ['pas_new'],
    to: 'pas_executing',
    isAllowed: isDriver,
    set: setUpdateTime,
  }),
  transition('AUXILIARY_TASKS_COMPLETE_URL', 'auxiliaryBills', {
    from: ['pas_executing'],
    to: 'pas_done',
    isAllowed: isDriver,
    set: setUpdateTime,
  }),
]
