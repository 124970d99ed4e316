import { listRows, type Fields } from '../query'
import { route, text, type Route, type SignedInCall } from '../route'
import { crewOf } from '../world/moves/orders'
import { complete, sign, startUnloading } from '../world/moves/waybills'
import type { Waybill } from '../world/plantTypes'
import { isOnSite } from './orders'
import { checkOwn, found, ofPlant } from './plantRecords'

const keywordFields = [
  'taskDetailNo',
  'projectName',
  'projectShortName',
  'constructionSite',
  'carNo',
  'carPlateNumber',
  'driverName',
] as const

export const waybills: Route[] = [
  route('GET', 'PRD_TASK_DETAIL_QUERY_URL', (call) => list(call, () => true)),
  route('GET', 'PRD_TASK_DETAIL_QUERY_URL/:id', (call) => ({ data: found(call, call.world.waybills) })),
  own('PRD_TASK_DETAIL_CUSTOMER', isOnSite),
  own('PRD_TASK_DETAIL_DRIVER_URL', ({ user }, { driverID }) => driverID === user.id),
  own('PRD_TASK_DETAIL_PUMPMAN', isForCrew),

  change('PRD_TASK_DETAIL_ACTION_URL/unloading/:id', ({ world, body }, waybill) =>
    startUnloading(world, waybill, { pumpCarID: text(body.pumpCarID), pumpmanID: text(body.pumpmanID) }),
  ),
  change('APP_PRD_TASK_DETAIL_ACTION_RETURN_URL/:id', ({ world, body }, waybill) =>
    sign(world, waybill, signRecord(body)),
  ),
  change('PRD_TASK_DETAIL_ACTION_URL/complete/:id', ({ world, body }, waybill) =>
    complete(world, waybill, text(body.notes)),
  ),
]

function list(call: SignedInCall, belongs: (waybill: Waybill) => boolean): object {
  return listRows(ofPlant(call, call.world.waybills).filter(belongs), call.query, { keywordFields })
}

/** What a pumpman has taken, and what is on its way to his pump. */
function isForCrew({ world, user }: SignedInCall, { pumpmanID, taskID }: Waybill): boolean {
  return pumpmanID ? pumpmanID === user.id : crewOf(world.orders.find(taskID)).includes(user.id)
}

function own(
  url: 'PRD_TASK_DETAIL_CUSTOMER' | 'PRD_TASK_DETAIL_DRIVER_URL' | 'PRD_TASK_DETAIL_PUMPMAN',
  belongs: (call: SignedInCall, waybill: Waybill) => boolean,
): Route {
  return route('GET', `${url}/:id`, (call) => {
    checkOwn(call)
    return list(call, (waybill) => belongs(call, waybill))
  })
}

function change(
  address: 'APP_PRD_TASK_DETAIL_ACTION_RETURN_URL/:id' | `PRD_TASK_DETAIL_ACTION_URL/${'unloading' | 'complete'}/:id`,
  act: (call: SignedInCall, waybill: Waybill) => void,
): Route {
  return route('PUT', address, (call) => {
    const waybill = found(call, call.world.waybills)
    act(call, waybill)
    return { data: waybill }
  })
}

function signRecord(body: Fields): Parameters<typeof sign>[2] {
  return {
    signVolume: Number(body.signVolume),
    returnReason: text(body.returnReason),
    returnRemark: text(body.returnRemark),
    returnResponsibleParty: text(body.returnResponsibleParty),
  }
}
