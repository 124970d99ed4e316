import type { Route, SignedInCall } from '../route'
import type { AuxiliaryBill } from '../world/plantTypes'
import { list, transition, now } from './rows'

const isDriver = ({ driverID }: AuxiliaryBill, { user }: SignedInCall): boolean => driverID === user.id
const set = (call: SignedInCall): Partial<AuxiliaryBill> => ({ updateTime: now(call) })

/** Tasks of drivers besides their waybills, such as washing the truck. */
export const auxiliaryBills: Route[] = [
  list('AUXILIARY_TASKS_URL', 'auxiliaryBills'),
  transition('AUXILIARY_TASKS_START_URL', 'auxiliaryBills', {
    from: ['pas_new'],
    to: 'pas_executing',
    by: isDriver,
    set,
  }),
  transition('AUXILIARY_TASKS_COMPLETE_URL', 'auxiliaryBills', {
    from: ['pas_executing'],
    to: 'pas_done',
    by: isDriver,
    set,
  }),
]
