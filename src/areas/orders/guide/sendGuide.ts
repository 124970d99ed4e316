import { FlowTable } from '@/flow/flowTable'
import { runFlow } from '@/flow/runFlow'
import type { StepInput } from '@/flow/types'
import { useOrderStore } from '@/store/modules/order'
import { hasNoServiceResponse } from '@/store/requests/requestError'
import { askUser } from '@/ui/alert'
import { isSame } from '@/util/values'
import { getOrderSearch, showNewOrders } from '../orderList'
import { orderToModify, planToCreate, sequenceToCreate, sequenceToModify } from './orderRecords'
import type { OrderGuide } from './useOrderGuide'

const { construction_manager: site, salesman } = FlowTable

type OrderChange = StepInput['modifyOrder']
type SequenceChange = StepInput['modifyOrderSequences']

/**
 * The kinds of changes. An order stores the customer's values separately from the salesman's, and `side` tells which of
 * them the change sets. `single` and `sequence` run the flows for one order and for a whole sequence.
 */
const CHANGES = {
  modifyOrder: {
    side: 'customer',
    single: (order: OrderChange) => runFlow(site.modifyOrder, { modifyOrder: () => order }),
    sequence: (orders: SequenceChange) => runFlow(site.modifyOrderSequences, { modifyOrderSequences: () => orders }),
  },
  modifyOrderForCustomer: {
    side: 'customer',
    single: (order: OrderChange) => runFlow(site.modifyOrderForCustomer, { modifyOrderForCustomer: () => order }),
    sequence: (orders: SequenceChange) =>
      runFlow(site.modifyOrderSequencesForCustomer, { modifyOrderSequencesForCustomer: () => orders }),
  },
  modifyApprovedOrderForSale: {
    side: 'salesman',
    single: (order: OrderChange) =>
      runFlow(salesman.modifyApprovedOrderForSale, { modifyApprovedOrderForSale: () => order }),
    sequence: (orders: SequenceChange) =>
      runFlow(salesman.modifyApprovedOrderSequencesForSale, { modifyApprovedOrderSequencesForSale: () => orders }),
  },
  modifyAndApproveOrderForSale: {
    side: 'salesman',
    single: (order: OrderChange) =>
      runFlow(salesman.modifyAndApproveOrderForSale, { modifyAndApproveOrderForSale: () => order }),
    sequence: (orders: SequenceChange) =>
      runFlow(salesman.modifyAndApproveOrderSequencesForSale, { modifyAndApproveOrderSequencesForSale: () => orders }),
  },
} as const

/**
 * Books the orders of the guide. The order list then opens at its top, where the new orders are, and without filters that
 * would hide them. This also applies if there is no response, or none yet, because the user then looks for the orders.
 */
export async function createOrders({ input }: OrderGuide): Promise<boolean> {
  const data = sequenceToCreate(input)
  useOrderStore().setBack2OrderList(true)
  const search = getOrderSearch()
  const searchBefore = search.get()
  const { stoppedAt, results } = await runFlow(site.createOrderSequences, { createOrderSequences: () => ({ data }) })
  const mayExist = !stoppedAt || hasNoServiceResponse(results.failure)
  if (!mayExist) useOrderStore().setBack2OrderList(false)
  // The user may have returned to the list while the orders were being sent. Keep what they have searched for since, and
  // their place in the list if it includes the new orders.
  const searchWithNewOrders = showNewOrders(searchBefore, data, input.project?.projectName)
  if (mayExist && search.get() === searchBefore && !isSame(searchWithNewOrders, searchBefore))
    search.set(searchWithNewOrders)
  return !stoppedAt
}

export async function createPlan(guide: OrderGuide): Promise<boolean> {
  if (!guide.save2stageList()) return false
  const data = planToCreate(guide.input)
  const { stoppedAt } = await runFlow(site.createOrderSchedule, { createOrderSchedule: () => ({ data }) })
  return !stoppedAt
}

/**
 * Sends a change, unless the orders have changed since the user saw them, or the user declines. The flow then returns to
 * the screen that opened the guide.
 */
async function sendChange(guide: OrderGuide, kind: keyof typeof CHANGES, warning?: string): Promise<void> {
  if (!(await guide.confirmUnchanged(() => confirmChange(guide, warning)))) return
  const { input } = guide
  const { side, single, sequence } = CHANGES[kind]
  if (input.sequence) await sequence({ data: sequenceToModify(side, input) })
  else await single({ taskID: input.orders[0]?.taskID, data: orderToModify(side, input) })
}

/** Asks the user if there is a warning, or if the change also affects other orders of the pour. */
async function confirmChange({ option, otherParts }: OrderGuide, warning = ''): Promise<boolean> {
  const verb = option === 'modifyAndApprove' ? '审核通过' : '修改'
  const others = otherParts.length ? `一起下单的其他订单也会${verb}：${otherParts.join('、')}` : ''
  if (warning) return askUser(`${warning}，是否继续?`, others, { yes: '是', no: '否' })
  return !others || askUser(`${others}，是否继续?`)
}

export function approveOrders(guide: OrderGuide): Promise<void> {
  return sendChange(guide, 'modifyAndApproveOrderForSale')
}

/** Warns customers before they change an approved order, because the plant then has to approve it again. */
export async function modifyOrders(guide: OrderGuide): Promise<void> {
  const { orders, role } = guide.input
  const isApproved = orders.some(({ state }) => state !== 'pts_signing')
  if (role !== 'customer') return sendChange(guide, isApproved ? 'modifyApprovedOrderForSale' : 'modifyOrder')
  const subject = orders.length > 1 ? '当前订单序列有待计划的订单，提交修改后' : '待计划的订单提交修改后'
  await sendChange(guide, 'modifyOrderForCustomer', isApproved ? `${subject}，将由厂商重新审核` : undefined)
}
