import type { EndpointName } from '@/config/endpoints'
import { listRows } from '../query'
import { Refusal, route, text, type Route, type SignedInCall } from '../route'
import * as moves from '../world/moves/orders'
import { alter, withdrawAlteration } from '../world/moves/alterations'
import type { Order } from '../world/plantTypes'
import { checkOwn, found, ofPlant } from './plantRecords'

const keywordFields = ['taskNo', 'projectName', 'projectShortName', 'customerName', 'constructionSite'] as const

export const orders: Route[] = [
  route('GET', 'PRD_TASK_QUERY_URL', (call) => list(call, ofPlant(call, call.world.orders))),
  route('GET', 'PRD_TASK_QUERY_URL/:id', (call) => ({ data: found(call, call.world.orders) })),
  route('GET', 'PRD_TASK_WORKER_MANAGER_URL/:id', (call) => {
    checkOwn(call)
    return list(
      call,
      ofPlant(call, call.world.orders).filter((order) => isOnSite(call, order)),
    )
  }),
  route('GET', 'PRD_TASK_SALES_URL/:id', (call) => {
    checkOwn(call)
    const sold = ofPlant(call, call.world.projects).filter(({ salesman }) =>
      salesman.some(({ userID }) => userID === call.user.id),
    )
    const ids = sold.map(({ contractID }) => contractID)
    return list(
      call,
      ofPlant(call, call.world.orders).filter(({ contractID }) => ids.includes(contractID)),
    )
  }),

  route('POST', 'PRD_TASK_URL', (call) => {
    checkProject(call, call.body.contractID)
    return { data: moves.createOrder(call.world, call.user, call.body) }
  }),
  change('PUT', 'PRD_TASK_URL/:id', ({ world, body }, order) => moves.changeOrder(world, order, body)),
  change('POST', 'CUSTOMER_MODIFY_PRD_TASK_URL/:id', (call, order) => {
    checkOnSite(call, order)
    moves.changeOrder(call.world, order, call.body)
  }),
  change('POST', 'SALE_MODIFY_PRD_TASK_URL/:id', ({ world, body }, order) => moves.changeApproved(world, order, body)),

  action('approve', ({ world, body }, order) => moves.approve(world, order, body)),
  action('unapprove', ({ world }, order) => moves.unapprove(world, order)),
  action('customer-cancel', (call, order) => {
    checkOnSite(call, order)
    moves.cancel(call.world, order, 'customer', call.body)
  }),
  action('salesman-cancel', ({ world, body }, order) => moves.cancel(world, order, 'salesman', body)),
  action('cancel', ({ world, body }, order) => moves.cancel(world, order, 'scheduler', body)),
  action('reserve', ({ world, body }, order) => moves.reserve(world, order, body)),
  action('arrange', ({ world, body }, order) => moves.arrange(world, order, body)),
  action('rearrange', ({ world, body }, order) => moves.rearrange(world, order, body)),
  action('unarrange', ({ world, body }, order) => moves.unarrange(world, order, body)),
  action('open', ({ world, body }, order) => moves.open(world, order, body)),
  action('submitconfirmation', ({ world, user, body }, order) => moves.confirmSite(world, user, order, body)),

  change('POST', 'CUSTOMER_ON_DUTY_URL/:id', (call, order) => {
    checkOnSite(call, order)
    moves.setContact(call.world, order, call.user)
  }),
  change('POST', 'CUSTOMER_OFF_DUTY_URL/:id', ({ world, user }, order) => {
    if (order.contactMobileNo !== user.mobileNo) throw new Refusal('access denied')
    moves.setContact(world, order, undefined)
  }),

  route('GET', 'PRD_TASK_CHANGE_URL', (call) => listRows(ofPlant(call, call.world.alterations), call.query)),
  route('POST', 'PRD_TASK_CHANGE_URL', (call) => {
    const order = found(call, call.world.orders, { id: call.body.taskID })
    return { data: alter(call.world, call.user, order, call.body) }
  }),
  route('PUT', 'PRD_TASK_CANCEL_CHANGE_URL/:id', (call) => ({
    data: withdrawAlteration(call.world, call.user, found(call, call.world.alterations)),
  })),
]

function list(call: SignedInCall, rows: Order[]): object {
  return listRows(rows, call.query, { keywordFields, relations: { PrdTaskProportion: recipesOf(rows) } })
}

/** The mix designs of orders as rows of their own, which filters ask for. */
function recipesOf(rows: Order[]): object[] {
  return rows.flatMap(({ taskID, prdTaskProportion = [] }) =>
    prdTaskProportion.map((recipe) => ({ ...recipe, TaskSid: taskID })),
  )
}

function action(verb: string, act: (call: SignedInCall, order: Order) => void): Route {
  return change('POST', `PRD_TASK_ACTION_URL/${verb}/:id`, act)
}

/** Changes the order that the address names and answers with it. */
function change(
  method: 'POST' | 'PUT',
  address: `${EndpointName}/${string}`,
  act: (call: SignedInCall, order: Order) => void,
): Route {
  return route(method, address, (call) => {
    const order = found(call, call.world.orders)
    act(call, order)
    return { data: order }
  })
}

/** Whether the caller manages the site of an order or works there. */
export function isOnSite({ world, user }: SignedInCall, { contractID }: Pick<Order, 'contractID'>): boolean {
  const project = world.projects.find(contractID)
  const people = [...(project?.constructionManager ?? []), ...(project?.constructionMember ?? [])]
  return people.some(({ contactID }) => contactID === user.id)
}

function checkOnSite(call: SignedInCall, order: Order): void {
  if (!isOnSite(call, order)) throw new Refusal('access denied')
}

function checkProject(call: SignedInCall, contractID: unknown): void {
  found(call, call.world.projects, { id: text(contractID) })
}
