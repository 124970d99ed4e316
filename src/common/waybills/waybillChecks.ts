import type { RoleGroupName } from '@/config/roles/roleGroups'
import { RECONCILIATION_STATE_NAMES, type ReconciliationState } from '@/config/vocabulary/reconciliation'
import { WAYBILL_STATE_COLORS, WAYBILL_STATE_NAMES } from '@/config/vocabulary/waybills'
import type { CheckParty, Waybill } from '@/store/records/waybill'
import { isDelivered, hasVolumeDifference } from './waybillState'

/** The party for which each role group checks the volumes. */
const parties: Partial<Record<RoleGroupName, CheckParty>> = {
  customer: 'ptdct_customer',
  sale: 'ptdct_sale',
  scheduler: 'ptdct_producer',
}

/** Colors for the result of a check: the class of its text, and the color of its label. */
const CHECK_COLORS: Readonly<Record<ReconciliationState, { color: string; tintColor: string }>> = {
  ptdccs_normal: { color: 'color_waybill_reconciliation_done', tintColor: '#44d7b6' },
  ptdccs_abnormal: { color: 'color_waybill_reconciliation_exception', tintColor: '#e66159' },
  '': { color: 'color_waybill_status_done', tintColor: '#9a9a9a' },
}

interface CheckResult {
  state: ReconciliationState
  name: string
  color: string
  tintColor: string
}

export function partyOf(role: RoleGroupName | undefined): CheckParty | undefined {
  return role && parties[role]
}

/** Returns a party's result for a waybill. Its state is empty before the check. Unknown results count as abnormal. */
export function checkOf({ checking }: Pick<Waybill, 'checking'>, party: CheckParty): CheckResult {
  const result = checking?.[party] || ''
  const state = result in CHECK_COLORS ? result : 'ptdccs_abnormal'
  return { state, name: RECONCILIATION_STATE_NAMES[state], ...CHECK_COLORS[state] }
}

/**
 * Returns a waybill's label for the list in its order: its state or, after delivery, the result of the check by the
 * user's party. Users who don't check volumes see whether the signed volume differs from the volume sent.
 */
export function waybillMark(waybill: Waybill, role: RoleGroupName | undefined): { label: string; color: string } {
  const { state } = waybill
  const stateLabel = { label: WAYBILL_STATE_NAMES[state] ?? '其他', color: WAYBILL_STATE_COLORS[state] ?? '' }
  if (!isDelivered(state)) return stateLabel
  const party = partyOf(role)
  if (!party) return hasVolumeDifference(waybill) ? { label: '异常签收', color: VOLUME_DIFFERENCE_COLOR } : stateLabel
  const check = checkOf(waybill, party)
  return check.state ? { label: check.name, color: check.color } : stateLabel
}

/** Color of a load whose signed volume differs from the volume sent. */
export const VOLUME_DIFFERENCE_COLOR = 'color_waybill_status_exception_delivery'
