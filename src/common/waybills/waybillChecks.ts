import type { RoleGroupName } from '@/config/roles/roleGroups'
import { RECONCILIATION_STATE_NAMES, type ReconciliationState } from '@/config/vocabulary/otherRecords'
import { WAYBILL_STATE_COLORS, WAYBILL_STATE_NAMES } from '@/config/vocabulary/waybills'
import type { CheckParty, Waybill } from '@/store/records/waybill'
import { isDelivered, isShort } from './waybillState'

/** As whom a role group checks the volumes of loads. */
const parties: Partial<Record<RoleGroupName, CheckParty>> = {
  customer: 'ptdct_customer',
  sale: 'ptdct_sale',
  scheduler: 'ptdct_producer',
}

/** How the result of a check looks: the class of its word, and the colour of its label. */
const looks: Readonly<Record<ReconciliationState, { color: string; hue: string }>> = {
  ptdccs_normal: { color: 'color_waybill_reconciliation_done', hue: '#44d7b6' },
  ptdccs_abnormal: { color: 'color_waybill_reconciliation_exception', hue: '#e66159' },
  '': { color: 'color_waybill_status_done', hue: '#9a9a9a' },
}

interface WaybillCheck {
  state: ReconciliationState
  name: string
  color: string
  hue: string
}

export function partyOf(role: RoleGroupName | undefined): CheckParty | undefined {
  return role && parties[role]
}

/** What a party found; a load that it has not checked yet says so. Any other finding than a normal one is a fault. */
export function checkOf({ checking }: Pick<Waybill, 'checking'>, party: CheckParty): WaybillCheck {
  const found = checking?.[party] || ''
  const state = found in looks ? found : 'ptdccs_abnormal'
  return { state, name: RECONCILIATION_STATE_NAMES[state], ...looks[state] }
}

/** What an order's list says of a waybill: its state or, once delivered, what came of the check of its volume. */
export function waybillMark(waybill: Waybill, role: RoleGroupName | undefined): { label: string; color: string } {
  const { state } = waybill
  const unchanged = { label: WAYBILL_STATE_NAMES[state] ?? '其他', color: WAYBILL_STATE_COLORS[state] ?? '' }
  if (!isDelivered(state)) return unchanged
  const party = partyOf(role)
  if (!party) return isShort(waybill) ? { label: '异常签收', color: SHORT } : unchanged
  const check = checkOf(waybill, party)
  return check.state ? { label: check.name, color: check.color } : unchanged
}

/** Colour of a load that was not signed for in full. */
export const SHORT = 'color_waybill_status_exception_delivery'
