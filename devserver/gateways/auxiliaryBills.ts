import { listRows } from '../query'
import { Refusal, route, type Route } from '../route'
import type { AuxiliaryBill } from '../world/plantTypes'
import { found, ofPlant } from './plantRecords'

const keywordFields = ['auxiliaryNo', 'typeName', 'projectName'] as const

/** A driver's tasks beside the waybills. */
export const auxiliaryBills: Route[] = [
  route('GET', 'AUXILIARY_TASKS_URL', (call) =>
    listRows(ofPlant(call, call.world.auxiliaryBills), call.query, { keywordFields }),
  ),
  step('AUXILIARY_TASKS_START_URL', 'pas_new', 'pas_executing'),
  step('AUXILIARY_TASKS_COMPLETE_URL', 'pas_executing', 'pas_done'),
]

function step(
  url: 'AUXILIARY_TASKS_START_URL' | 'AUXILIARY_TASKS_COMPLETE_URL',
  from: AuxiliaryBill['state'],
  to: AuxiliaryBill['state'],
): Route {
  return route('PUT', `${url}/:id`, (call) => {
    const bill = found(call, call.world.auxiliaryBills)
    if (bill.driverID !== call.user.id) throw new Refusal('access denied')
    if (bill.state !== from) throw new Refusal('auxiliary task state error')
    return { data: Object.assign(bill, { state: to, updateTime: call.world.clock.text() }) }
  })
}
