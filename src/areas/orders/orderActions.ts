import { isStartedOrCancelled } from '@/common/orders/openOrder'
import type { RoleGroupName } from '@/config/roles/roleGroups'
import { ORDER_BUTTONS_BY_GROUP, type StateButton } from '@/config/vocabulary/bottomButtons'
import type { Order } from '@/store/records/order'

type Role = RoleGroupName | undefined

interface MenuEntry {
  title: '拷贝下单' | '历史消息' | '变更历史' | '取消订单' | '货单对账' | '任务配比'
  rightName?: string
}

const RIGHT_TO_ORDER = '%group-login%.add-order'
const history: MenuEntry[] = [{ title: '历史消息' }, { title: '变更历史' }]
const copy: MenuEntry = { title: '拷贝下单' }
/** Requires the right to order, because customers may order only for projects that they manage. */
const copyIfAllowed: MenuEntry = { ...copy, rightName: RIGHT_TO_ORDER }
const reconciliation: MenuEntry = { title: '货单对账' }

/** The menus of an order. `orderMenu` selects one by the order's state and the user's role. */
export const OrderMenuButtons = {
  pts_signing: [copyIfAllowed, ...history, { title: '取消订单', rightName: RIGHT_TO_ORDER }],
  pts_progressing: [copy, ...history],
  pts_progressing_customer: [copyIfAllowed, ...history],
  pts_opening_customer: [
    copyIfAllowed,
    ...history,
    reconciliation,
    { title: '任务配比', rightName: 'construction-login.goto-proportion-pfd' },
  ],
  pts_opening: [copy, ...history, reconciliation],
  /** For started or cancelled orders, if the user's role has no menu of its own for them. */
  manufacturing_noScan: [copy, ...history],
} satisfies Record<string, MenuEntry[]>

const menusOfStartedOrCancelledOrders: Partial<Record<RoleGroupName, MenuEntry[]>> = {
  customer: OrderMenuButtons.pts_opening_customer,
  sale: OrderMenuButtons.pts_opening,
  scheduler: OrderMenuButtons.pts_opening,
}

export function orderMenu(role: Role, order: Order): MenuEntry[] {
  if (isStartedOrCancelled(order))
    return (role && menusOfStartedOrCancelledOrders[role]) ?? OrderMenuButtons.manufacturing_noScan
  const isNew = order.state === 'pts_signing' || order.state === 'pts_arranging'
  if (isNew) return OrderMenuButtons.pts_signing
  return OrderMenuButtons[role === 'customer' ? 'pts_progressing_customer' : 'pts_progressing']
}

export function orderButtons(role: Role, { state }: Order): readonly StateButton[] | undefined {
  const groups: Partial<Record<RoleGroupName, (typeof ORDER_BUTTONS_BY_GROUP)['senior']>> = ORDER_BUTTONS_BY_GROUP
  return role && groups[role]?.[state]
}
