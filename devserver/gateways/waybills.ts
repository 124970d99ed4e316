import type { Fields } from '../query'
import { text, type Route, type SignedInCall } from '../route'
import { getPumpmanIDs } from '../world/logic/orders'
import { complete, sign, startUnloading, type SignRecord } from '../world/logic/waybills'
import type { Waybill } from '../world/plantTypes'
import { isOnSite } from './orders'
import { detail, list, transition } from './recordRoutes'

export const waybills: Route[] = [
  list('PRD_TASK_DETAIL_QUERY_URL', 'waybills'),
  detail('PRD_TASK_DETAIL_QUERY_URL', 'waybills'),
  list('PRD_TASK_DETAIL_CUSTOMER/:id', 'waybills', isOnSite),
  list('PRD_TASK_DETAIL_DRIVER_URL/:id', 'waybills', ({ driverID }, { user }) => driverID === user.id),
  list('PRD_TASK_DETAIL_PUMPMAN/:id', 'waybills', isForCrew),

  transition('PRD_TASK_DETAIL_ACTION_URL/unloading', 'waybills', ({ world, body }, waybill) =>
    startUnloading(world, waybill, { pumpCarID: text(body.pumpCarID), pumpmanID: text(body.pumpmanID) }),
  ),
  transition('APP_PRD_TASK_DETAIL_ACTION_RETURN_URL', 'waybills', ({ world, body }, waybill) =>
    sign(world, waybill, signRecord(body)),
  ),
  transition('PRD_TASK_DETAIL_ACTION_URL/complete', 'waybills', ({ world, body }, waybill) =>
    complete(world, waybill, text(body.notes)),
  ),
]

/** Pumpmen see the loads that they unload. A load without a pumpman is visible to all pumpmen of its order. */
function isForCrew({ pumpmanID, taskID }: Waybill, { world, user }: SignedInCall): boolean {
  return pumpmanID ? pumpmanID === user.id : getPumpmanIDs(world.orders.find(taskID)).includes(user.id)
}

function signRecord(body: Fields): SignRecord {
  return {
    signVolume: Number(body.signVolume),
    returnReason: text(body.returnReason),
    returnRemark: text(body.returnRemark),
    returnResponsibleParty: text(body.returnResponsibleParty),
  }
}
