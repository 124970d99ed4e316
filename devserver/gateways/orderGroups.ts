import type { EndpointName } from '@/config/endpoints'
import { listRows, recordOf } from '../query'
import { GatewayError, route, text, type Route } from '../route'
import * as orderActions from '../world/logic/orders'
import { createPlan } from '../world/logic/batchPlans'
import { rowsOf } from '../world/logic/values'
import type { Order, SaleOrder } from '../world/plantTypes'
import { isOnSite } from './orders'
import { requireRecord, getPlantRecords } from './plantRecords'
import { detail, list, type Predicate } from './recordRoutes'

/** Sequences of orders, plans for repeated orders, the orders of the trading platform, and evaluation forms. */
export const orderGroups: Route[] = [
  route('POST', 'PRD_TASK_SEQUENCE_URL', (call) => {
    for (const { contractID } of rowsOf(call.body.tasks)) requireRecord(call, call.world.projects, { id: contractID })
    return { data: orderActions.createSequence(call.world, call.user, call.body) }
  }),
  changeSequenceRoute('PRD_TASK_SEQUENCE_URL', orderActions.CHANGEABLE_STATES, orderActions.changeOrder),
  changeSequenceRoute(
    'CUSTOMER_PRD_TASK_SEQUENCE_URL',
    orderActions.CHANGEABLE_STATES,
    orderActions.changeOrder,
    isOnSite,
  ),
  changeSequenceRoute('SALE_PRD_TASK_SEQUENCE_URL', ['pts_arranging'], orderActions.changeApprovedOrder),
  changeSequenceRoute('PRD_TASK_SEQUENCE_ACTIONS_APPROVE_URL', ['pts_signing'], orderActions.approve),
  /** Lists the plant's sequences. The filter `taskID` selects the one that this order belongs to, if any. */
  route('GET', 'PRD_TASK_SEQUENCE_QUERY_URL', (call) => {
    const { taskID, ...filter } = recordOf(call.query.filter)
    const sequences = getPlantRecords(call, call.world.sequences).filter(
      ({ sequenceTask }) => taskID === undefined || sequenceTask.some(({ taskSid }) => taskSid === taskID),
    )
    return listRows(sequences, { ...call.query, filter })
  }),

  list('TASKS_BATCH_PLAN_URL', 'batchPlans'),
  route('POST', 'TASKS_BATCH_PLAN_URL', (call) => {
    requireRecord(call, call.world.projects, { id: recordOf(call.body.prdTask).contractID })
    return { data: createPlan(call.world, call.user, call.body) }
  }),
  route('DELETE', 'TASKS_BATCH_PLAN_URL/:id', (call) => {
    call.world.batchPlans.remove(requireRecord(call, call.world.batchPlans))
    return {}
  }),

  /** The trading platform has its own names for paging and filtering. */
  route('GET', 'DWN_ORDER_INFO', (call) => {
    const { offset, limit, where } = call.query
    const orders = getPlantRecords(call, call.world.saleOrders).map(withoutLines)
    return listRows(orders, { skip: offset, limit, filter: recordOf(where) })
  }),
  detail('DWN_ORDER_INFO', 'saleOrders', withoutLines),
  detail('DWN_ORDER_DTL', 'saleOrders', ({ lines }) => lines),

  route('GET', 'EVALUATION_TEMPLATE', ({ query }) => {
    if (!text(query.evaluationType)) throw new GatewayError('not found')
    const items = ['供货及时', '混凝土质量', '司机服务'].map((title, index) => ({ id: index + 1, title, maxScore: 5 }))
    return { data: { evaluationType: query.evaluationType, items } }
  }),
]

function withoutLines(order: SaleOrder): Omit<SaleOrder, 'lines'> {
  const summary: Partial<SaleOrder> = { ...order }
  delete summary.lines
  return summary as Omit<SaleOrder, 'lines'>
}

function changeSequenceRoute(
  url: EndpointName,
  states: readonly Order['state'][],
  change: typeof orderActions.changeOrder,
  isAllowed: Predicate<Order> = () => true,
): Route {
  return route('PUT', url, (call) => {
    requireRecord(call, call.world.sequences, { id: call.body.sid, refusal: 'order sequence not found' })
    orderActions.changeSequence(call.world, call.body, states, (order, changes) => {
      if (!isAllowed(order, call)) throw new GatewayError('access denied')
      change(call.world, order, changes)
    })
    return {}
  })
}
