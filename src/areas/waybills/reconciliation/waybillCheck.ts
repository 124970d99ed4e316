import { checkOf } from '@/common/waybills/waybillChecks'
import { useReconciliationStore } from '@/store/modules/reconciliation'
import type { CheckParty, Waybill, WaybillCheck } from '@/store/records/waybill'
import { LocalStore } from '@/util/localStore'

/** The volume that the user reports instead of the recorded one, and the reason. */
export interface Difference {
  signVolume: number | null
  reason: string
}

export type CheckResult = Pick<WaybillCheck, 'checkState' | 'actualSignVolume' | 'reason'>

/** Returns the result of the reconciliation. An entered volume that equals the recorded one is not a difference. */
export function getCheckResult({ signVolume: recorded }: Waybill, { signVolume, reason }: Difference): CheckResult {
  return signVolume === null || signVolume === Number(recorded ?? 0)
    ? { checkState: 'ptdccs_normal', actualSignVolume: recorded ?? 0, reason }
    : { checkState: 'ptdccs_abnormal', actualSignVolume: signVolume, reason }
}

/**
 * Returns whether the party has already reported a difference. Waybills have no results of users without a party, such as
 * the finance department, so their last result on this device is used.
 */
export function hasReportedDifference(waybill: Waybill, party: CheckParty | undefined): boolean {
  const state = party ? checkOf(waybill, party).state : restoreCheckResult(waybill.taskDetailID)?.checkState
  return state === 'ptdccs_abnormal'
}

/** Returns the difference that the party has already reported; undefined if there is none. */
export async function loadReportedDifference(
  waybill: Waybill,
  party: CheckParty | undefined,
): Promise<Difference | undefined> {
  if (!hasReportedDifference(waybill, party)) return undefined
  const { taskDetailID } = waybill
  const result = party ? await loadCheckResult(taskDetailID, party) : restoreCheckResult(taskDetailID)
  return result && { signVolume: Number(result.actualSignVolume), reason: result.reason }
}

async function loadCheckResult(taskDetailID: string, party: CheckParty) {
  const data = { type: party, prdTaskDetailSid: taskDetailID }
  const reply = await useReconciliationStore().fetchTaskDetailInfo({ data })
  return reply.datas?.data?.data?.[party]
}

/** Returns a copy of the waybill with the party's reconciliation result, for the list of waybills. */
export function withCheckResult(waybill: Waybill, party: CheckParty, { checkState }: CheckResult): Waybill {
  return { ...waybill, checking: { ...waybill.checking, [party]: checkState } }
}

/**
 * Saves the result on the device, under the waybill's ID. `KroTotalReconciliation` shows it after the user has
 * reconciled the last waybill.
 */
export function saveCheckResult(taskDetailID: string, result: CheckResult): void {
  LocalStore.set(taskDetailID, JSON.stringify(result))
}

export function restoreCheckResult(taskDetailID: string): CheckResult | undefined {
  return LocalStore.readJson(taskDetailID, isCheckResult) ?? undefined
}

function isCheckResult(value: unknown): value is CheckResult {
  return typeof value === 'object' && value !== null && 'checkState' in value && 'actualSignVolume' in value
}
