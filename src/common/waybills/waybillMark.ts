import { WAYBILL_STATE_COLORS, WAYBILL_STATE_NAMES } from '@/config/vocabulary/waybills'
import type { RoleGroupName } from '@/config/roles/roleGroups'
import type { CheckParty, Waybill } from '@/store/records/waybill'

/** Whose word on the delivered volume a role group reads. */
const parties: Partial<Record<RoleGroupName, CheckParty>> = {
  customer: 'ptdct_customer',
  sale: 'ptdct_sale',
  scheduler: 'ptdct_producer',
}

/** What an order's list says of a waybill: its state or, once delivered, what came of the check of its volume. */
export function waybillMark(
  { state, checking, totalVolume, signVolume }: Waybill,
  roleGroup: RoleGroupName | undefined,
): { label: string; color: string } {
  const unchanged = { label: WAYBILL_STATE_NAMES[state], color: WAYBILL_STATE_COLORS[state] }
  if (state !== 'ptds_completed' && state !== 'ptds_returning') return unchanged
  const party = roleGroup && parties[roleGroup]
  if (!party) {
    // Without figures there is no difference either.
    return Object.is(Number(totalVolume), Number(signVolume))
      ? unchanged
      : { label: '异常签收', color: 'color_waybill_status_exception_delivery' }
  }
  const mark = checking?.[party]
  if (!mark) return unchanged
  return mark === 'ptdccs_normal'
    ? { label: '已对账', color: 'color_waybill_reconciliation_done' }
    : { label: '对账异常', color: 'color_waybill_reconciliation_exception' }
}
