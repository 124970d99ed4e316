import type { Fields } from '../query'
import { GatewayError, route, type EndpointPath, type Route, type SignedInCall } from '../route'
import { requestAlteration, resolveAlterations, withdrawAlteration } from '../world/logic/alterations'
import { getSiteUserIDs } from '../world/logic/notices'
import * as orderActions from '../world/logic/orders'
import type { Order } from '../world/plantTypes'
import type { User } from '../world/types'
import type { World } from '../world/world'
import { requireRecord } from './plantRecords'
import { detail, list, transition, type Predicate } from './recordRoutes'

export const orders: Route[] = [
  list('PRD_TASK_QUERY_URL', 'orders'),
  detail('PRD_TASK_QUERY_URL', 'orders'),
  list('PRD_TASK_WORKER_MANAGER_URL/:id', 'orders', isOnSite),
  list('PRD_TASK_SALES_URL/:id', 'orders', ({ contractID }, { world, user }) =>
    (world.projects.find(contractID)?.salesman ?? []).some(({ userID }) => userID === user.id),
  ),

  route('POST', 'PRD_TASK_URL', (call) => {
    requireRecord(call, call.world.projects, { id: call.body.contractID })
    return { data: orderActions.createOrder(call.world, call.user, call.body) }
  }),
  transition('PRD_TASK_URL', 'orders', ({ world, body }, order) => orderActions.changeOrder(world, order, body)),
  change('CUSTOMER_MODIFY_PRD_TASK_URL', orderActions.changeOrder, isOnSite),
  change('SALE_MODIFY_PRD_TASK_URL', orderActions.changeApprovedOrder),

  action('approve', orderActions.approve),
  action('unapprove', orderActions.unapprove),
  action('customer-cancel', (world, order, body) => orderActions.cancel(world, order, 'customer', body), isOnSite),
  action('salesman-cancel', (world, order, body) => orderActions.cancel(world, order, 'salesman', body)),
  action('cancel', (world, order, body) => orderActions.cancel(world, order, 'scheduler', body)),
  action('reserve', orderActions.reserve),
  action('arrange', resolvingAlterations(orderActions.arrange)),
  action('rearrange', resolvingAlterations(orderActions.rearrange)),
  action('unarrange', orderActions.unarrange),
  action('open', orderActions.startSupply),
  action('submitconfirmation', (world, order, body, user) => orderActions.confirmSite(world, user, order, body)),
  change('CUSTOMER_ON_DUTY_URL', (world, order, _, user) => orderActions.setContact(world, order, user), isOnSite),
  change(
    'CUSTOMER_OFF_DUTY_URL',
    (world, order) => orderActions.setContact(world, order, undefined),
    ({ contactMobileNo }, { user }) => contactMobileNo === user.mobileNo,
  ),

  list('PRD_TASK_CHANGE_URL', 'alterations'),
  route('POST', 'PRD_TASK_CHANGE_URL', (call) => {
    const order = requireRecord(call, call.world.orders, { id: call.body.taskID })
    return { data: requestAlteration(call.world, call.user, order, call.body) }
  }),
  route('PUT', 'PRD_TASK_CANCEL_CHANGE_URL/:id', (call) => ({
    data: withdrawAlteration(call.world, call.user, requireRecord(call, call.world.alterations)),
  })),
]

type OrderAction = (world: World, order: Order, body: Fields, user: User) => unknown

/** Wraps an arrangement so that it also resolves the order's open change requests. */
function resolvingAlterations(arrange: typeof orderActions.arrange): OrderAction {
  return (world, order, body, user) => {
    arrange(world, order, body)
    resolveAlterations(world, user, order)
  }
}

function action(verb: string, run: OrderAction, isAllowed?: Predicate<Order>): Route {
  return change(`PRD_TASK_ACTION_URL/${verb}`, run, isAllowed)
}

function change(endpoint: EndpointPath, run: OrderAction, isAllowed: Predicate<Order> = () => true): Route {
  const runIfAllowed = (call: SignedInCall, order: Order): void => {
    if (!isAllowed(order, call)) throw new GatewayError('access denied')
    run(call.world, order, call.body, call.user)
  }
  return transition(endpoint, 'orders', runIfAllowed, 'POST')
}

/** Returns whether the caller manages the site of an order or waybill, or works there. */
export function isOnSite(order: Pick<Order, 'contractID'>, { world, user }: SignedInCall): boolean {
  return getSiteUserIDs(world, order).includes(user.id)
}
