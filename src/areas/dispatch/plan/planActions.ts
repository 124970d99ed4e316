import type { RouteName } from '@/config/routeNames'
import type { Order, OrderState } from '@/store/records/order'

/** The screen for each action of a dispatcher on the current order. */
export const actionRoutes = {
  安排生产: 'scheorderschedule',
  变更安排: 'scheorderreschedule',
  计划开盘: 'scheorderreserve',
  开盘: 'scheorderstart',
  取消订单: 'scheorderterminate',
  取消安排: 'scheordercancelschedule',
  泵送安排: 'pumptaskarrangelist',
} as const satisfies Record<string, RouteName>

export type PlanAction = keyof typeof actionRoutes

interface AvailableActions {
  menu: readonly PlanAction[]
  /** From left to right; the main button is the last one. */
  buttons: readonly PlanAction[]
}

const runningOrderActions: AvailableActions = { menu: ['取消订单'], buttons: ['取消订单'] }

const actionsByState: Partial<Record<OrderState, AvailableActions>> = {
  pts_arranging: { menu: ['取消订单'], buttons: ['安排生产', '泵送安排', '计划开盘'] },
  pts_proportioning: { menu: ['取消订单', '取消安排'], buttons: ['变更安排'] },
  pts_progressing: { menu: ['取消订单', '取消安排'], buttons: ['变更安排', '开盘'] },
  pts_opening: runningOrderActions,
  pts_suspending: runningOrderActions,
}

/** Returns the actions that an order's state allows. Pumps can be assigned only to a pumped order. */
export function planActions({ state, pourWay }: Pick<Order, 'state' | 'pourWay'>): AvailableActions {
  const { menu, buttons } = actionsByState[state] ?? { menu: [], buttons: [] }
  const isPumped = pourWay === 'ptpw_pumping'
  return { menu, buttons: buttons.filter((action) => isPumped || action !== '泵送安排') }
}
