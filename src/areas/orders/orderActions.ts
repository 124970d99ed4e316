import { isOpened } from '@/common/orders/openOrder'
import type { RoleGroupName } from '@/config/roles/roleGroups'
import { ORDER_BUTTONS_BY_GROUP, type StateButton } from '@/config/vocabulary/bottomButtons'
import type { Order } from '@/store/records/order'

type Role = RoleGroupName | undefined

interface MenuEntry {
  title: '拷贝下单' | '历史消息' | '变更历史' | '取消订单' | '货单对账' | '任务配比'
  rightName?: string
}

const addOrder = '%group-login%.add-order'
const history: MenuEntry[] = [{ title: '历史消息' }, { title: '变更历史' }]
const copy: MenuEntry = { title: '拷贝下单' }
/** Site workers may not place orders, so copying requires the right to order. */
const copyForSite: MenuEntry = { ...copy, rightName: addOrder }
const check: MenuEntry = { title: '货单对账' }

/** Menu entries by the state of an order and by the user's role. */
export const OrderMenuButtons = {
  pts_signing: [copyForSite, ...history, { title: '取消订单', rightName: addOrder }],
  pts_progressing: [copy, ...history],
  pts_progressing_customer: [copyForSite, ...history],
  pts_opening_customer: [
    copyForSite,
    ...history,
    check,
    { title: '任务配比', rightName: 'construction-login.goto-proportion-pfd' },
  ],
  pts_opening: [copy, ...history, check],
  manufacturing_noScan: [copy, ...history],
} satisfies Record<string, MenuEntry[]>

const opened: Partial<Record<RoleGroupName, MenuEntry[]>> = {
  customer: OrderMenuButtons.pts_opening_customer,
  sale: OrderMenuButtons.pts_opening,
  scheduler: OrderMenuButtons.pts_opening,
}

export function orderMenu(role: Role, order: Order): MenuEntry[] {
  if (isOpened(order)) return (role && opened[role]) ?? OrderMenuButtons.manufacturing_noScan
  const isNew = order.state === 'pts_signing' || order.state === 'pts_arranging'
  if (isNew) return OrderMenuButtons.pts_signing
  return OrderMenuButtons[role === 'customer' ? 'pts_progressing_customer' : 'pts_progressing']
}

export function orderButtons(role: Role, { state }: Order): readonly StateButton[] | undefined {
  const groups: Partial<Record<RoleGroupName, (typeof ORDER_BUTTONS_BY_GROUP)['senior']>> = ORDER_BUTTONS_BY_GROUP
  return role && groups[role]?.[state]
}
