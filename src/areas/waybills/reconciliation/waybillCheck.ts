import type { CheckParty, Waybill, WaybillCheck } from '@/store/records/waybill'
import { LocalStore } from '@/util/localStore'

/** The volume that the user reports instead of the recorded one, and the reason. */
export interface Difference {
  signVolume: number | null
  reason: string
}

export type CheckRecord = Pick<WaybillCheck, 'checkState' | 'actualSignVolume' | 'reason'>

/** Returns the result of the reconciliation. An entered volume that equals the recorded one is not a difference. */
export function findingOf({ signVolume: recorded }: Waybill, { signVolume, reason }: Difference): CheckRecord {
  return signVolume === null || signVolume === Number(recorded ?? 0)
    ? { checkState: 'ptdccs_normal', actualSignVolume: recorded ?? 0, reason }
    : { checkState: 'ptdccs_abnormal', actualSignVolume: signVolume, reason }
}

/** Returns the waybill with the party's reconciliation result, for the lists. */
export function checked(waybill: Waybill, party: CheckParty, { checkState }: CheckRecord): Waybill {
  return { ...waybill, checking: { ...waybill.checking, [party]: checkState } }
}

/** Saves the result under the waybill's ID, for the summary at the end. */
export function saveFinding(taskDetailID: string, finding: CheckRecord): void {
  LocalStore.set(taskDetailID, JSON.stringify(finding))
}

export function restoreFinding(taskDetailID: string): CheckRecord | undefined {
  return LocalStore.readJson(taskDetailID, isFinding) ?? undefined
}

function isFinding(value: unknown): value is CheckRecord {
  return typeof value === 'object' && value !== null && 'checkState' in value && 'actualSignVolume' in value
}
