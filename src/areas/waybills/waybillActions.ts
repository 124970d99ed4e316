import { dutyScheduler, siteContacts, type Contact } from '@/common/sheets/contacts'
import { checkOf, partyOf } from '@/common/waybills/waybillChecks'
import type { RoleGroupName } from '@/config/roles/roleGroups'
import {
  COMMON_BUTTONS,
  WAYBILL_CUSTOMER_BUTTONS,
  WAYBILL_DRIVER_BUTTONS,
  WAYBILL_VIEWER_BUTTONS,
  type StateButton,
} from '@/config/vocabulary/bottomButtons'
import type { UserInfo } from '@/store/records/account'
import type { TenantInfo } from '@/store/records/plant'
import type { Order } from '@/store/records/order'
import type { CheckParty, Waybill } from '@/store/records/waybill'

type Role = RoleGroupName | undefined

const buttons: Partial<Record<RoleGroupName, typeof WAYBILL_VIEWER_BUTTONS>> = {
  driver: WAYBILL_DRIVER_BUTTONS,
  fleet: WAYBILL_DRIVER_BUTTONS,
  customer: WAYBILL_CUSTOMER_BUTTONS,
  senior: WAYBILL_VIEWER_BUTTONS,
  scheduler: WAYBILL_VIEWER_BUTTONS,
  material: WAYBILL_VIEWER_BUTTONS,
}

export function waybillButtons(role: Role, { state }: Waybill): readonly StateButton[] {
  return (role && buttons[role]?.[state]) ?? COMMON_BUTTONS.viewinfo
}

const arrivedStates: Waybill['state'][] = ['ptds_delaying', 'ptds_unloading', 'ptds_returning', 'ptds_completed']

/**
 * Returns the menu entries. The parties of the reconciliation can reconcile completed waybills. Customers can open the
 * ticket after the arrival.
 */
export function waybillMenu(role: Role, waybill: Waybill | undefined): MenuEntry[] {
  const menu: MenuEntry[] = [{ title: '历史消息' }]
  if (waybill?.state === 'ptds_completed' && partyOf(role)) menu.push({ title: '货单对账' })
  if (waybill && role === 'customer' && arrivedStates.includes(waybill.state)) {
    menu.push({ title: '货单小票', rightName: 'construction-login.goto-waybill-pdf' })
  }
  return menu
}

interface MenuEntry {
  title: '历史消息' | '货单对账' | '货单小票'
  rightName?: string
}

/** Returns the reconciliation result of the user's own party, or undefined if there is none. */
export function checkForRole(role: Role, { checking }: Waybill): { party: CheckParty; name: string } | undefined {
  const party = partyOf(role)
  const { state, name } = checkOf({ checking }, party ?? 'ptdct_customer')
  return party && state ? { party, name } : undefined
}

/** Returns the people to call about the waybill, except the user. */
export function waybillContacts(
  { driverName = '', driverMobileNo }: Waybill,
  order: Order,
  user: Pick<UserInfo, 'name' | 'mobileNo'> | undefined,
  plant: TenantInfo | undefined,
): Contact[] {
  const isDriver = driverMobileNo === user?.mobileNo || driverName === user?.name
  return [
    ...siteContacts(order, user),
    ...(isDriver ? [] : [{ name: driverName, mobileNo: driverMobileNo, role: '司机' }]),
    ...dutyScheduler(plant),
  ]
}
