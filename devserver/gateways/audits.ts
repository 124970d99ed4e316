import {
  PURCHASE_DEMAND_STATE_NAMES,
  type PurchaseDemandState,
  type WarehouseReceiptState,
} from '@/config/vocabulary/audits'
import { matches } from '../query'
import { GatewayError, text, type Route, type SignedInCall } from '../route'
import type { Collection } from '../world/collection'
import { requireRecord, getPlantRecords, type PlantRecord } from './plantRecords'
import { pageOf, pqeService } from './pqe'
import { detail } from './recordRoutes'

/** An auditor's decisions by code: the state that each needs and the state that follows. */
type Steps<S> = Readonly<Record<string, readonly [from: S, to: S]>>

const demandSteps: Steps<PurchaseDemandState> = {
  pass: ['wmps_in_the_application', 'wmps_pass'],
  notPass: ['wmps_in_the_application', 'wmps_not_pass'],
  rollback: ['wmps_pass', 'wmps_in_the_application'],
}
const usageSteps: Steps<WarehouseReceiptState> = {
  7: ['wuabs_stay_audit', 'wuabs_stay_grant'],
  8: ['wuabs_stay_audit', 'wuabs_audit_failed'],
  11: ['wuabs_stay_grant', 'wuabs_stay_audit'],
}
const backSteps: Steps<WarehouseReceiptState> = {
  9: ['wuabs_stay_audit', 'wuabs_stay_back'],
  10: ['wuabs_stay_audit', 'wuabs_audit_failed'],
  12: ['wuabs_stay_back', 'wuabs_stay_audit'],
}

/** Purchase requests, and receipts for material that leaves the warehouse or comes back: each needs an approval. */
export const audits: Route[] = [
  pqeService('PQE_PURCHASE_DEMAND_LIST_URL', (call) => {
    const demands = filterRecords(call, call.world.purchaseDemands, { requestNo: 'requestNo', time: 'requestTime' })
    const { data: list, total } = pageOf(demands, call.body)
    return { list, total }
  }),
  /** The lines of a request share its state. */
  detail('PQE_PURCHASE_DEMAND_DETAILS_URL', 'purchaseDemands', ({ materialList, ...demand }) => ({
    ...demand,
    materialList: materialList?.map((line) => ({ ...line, stateName: PURCHASE_DEMAND_STATE_NAMES[demand.state] })),
  })),
  pqeService('PQE_PURCHASE_DEMAND_STATE_MODIFY_URL', (call) => {
    const now = call.world.clock.now().getTime()
    const audit = { reviewerUserName: call.user.name, reviewTime: now, updateTime: now }
    applyDecision(call, call.world.purchaseDemands, demandSteps, audit)
    return undefined
  }),

  pqeService('PQE_WARAHOURSE_QUEYR_MATERIAL_USE_LIST_URL', (call) =>
    pageOf(filterRecords(call, call.world.usageReceipts, { useNum: 'materialUseNum', time: 'useTime' }), call.body),
  ),
  detail('PQE_WARAHOURSE_QUEYR_MATERIAL_USE_DETAILS_URL', 'usageReceipts'),
  pqeService('PQE_WARAHOURSE_QUEYR_MATERIAL_BACK_LIST_URL', (call) =>
    pageOf(filterRecords(call, call.world.backReceipts, { backNum: 'backNum', time: 'backTime' }), call.body),
  ),
  detail('PQE_WARAHOURSE_QUEYR_MATERIAL_BACK_DETAILS_URL', 'backReceipts'),
  /** This service handles both kinds of receipts. Only the code of the decision tells them apart. */
  pqeService('PQE_WARAHOURSE_QUEYR_MATERIAL_USE_STATE_MODIFY_URL', (call) => {
    const auditTime = call.world.clock.now().getTime()
    const audit = { auditUserName: call.user.name, auditTime, auditRemark: text(call.body.auditRemark) }
    if (text(call.body.state) in backSteps) applyDecision(call, call.world.backReceipts, backSteps, audit)
    else applyDecision(call, call.world.usageReceipts, usageSteps, audit)
    return undefined
  }),
]

/**
 * Returns the records that match the request, newest first. `time` names the field with the record's time. Each other
 * entry maps a search field of the request to a field of the record, which must contain the text.
 */
function filterRecords<T extends PlantRecord>(
  call: SignedInCall,
  records: Collection<T>,
  { time, ...numberFields }: Readonly<Record<string, keyof T & string>>,
): T[] {
  const { stateList, startDate, endDate } = call.body
  const timeOf = (row: T) => Number(time && row[time]) / 1000
  return getPlantRecords(call, records)
    .filter(
      (row) =>
        matches(row, { state: stateList }) &&
        Object.entries(numberFields).every(([name, field]) => text(row[field]).includes(text(call.body[name]))) &&
        (!startDate || timeOf(row) >= Number(startDate)) &&
        (!endDate || timeOf(row) < Number(endDate)),
    )
    .sort((one, other) => timeOf(other) - timeOf(one))
}

function applyDecision<S, T extends PlantRecord & { state: S }>(
  call: SignedInCall,
  records: Collection<T>,
  steps: Steps<S>,
  audit: Partial<T>,
): void {
  const record = requireRecord(call, records, { id: call.body.sid, refusal: '单据不存在' })
  const [from, to] = steps[text(call.body.state)] ?? []
  if (!to || record.state !== from) throw new GatewayError('单据状态已变更，不能审核')
  Object.assign(record, audit, { state: to })
}
