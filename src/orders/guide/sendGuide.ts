import { FlowTable } from '@/flow/flowTable'
import { runFlow } from '@/flow/runFlow'
import type { Flow } from '@/flow/types'
import { useOrderStore } from '@/store/modules/order'
import { orderToModify, planToCreate, sequenceToCreate, sequenceToModify } from './orderRecords'
import type { OrderGuide } from './useOrderGuide'

const { construction_manager: site, salesman } = FlowTable

/** For each kind of change: whose figures it is about, and the flows that send a single order or a whole sequence. */
const CHANGES = {
  modifyOrder: { side: 'customer', single: site.modifyOrder, sequence: site.modifyOrderSequences },
  modifyOrderForCustomer: {
    side: 'customer',
    single: site.modifyOrderForCustomer,
    sequence: site.modifyOrderSequencesForCustomer,
  },
  modifyApprovedOrderForSale: {
    side: 'salesman',
    single: salesman.modifyApprovedOrderForSale,
    sequence: salesman.modifyApprovedOrderSequencesForSale,
  },
  modifyAndApproveOrderForSale: {
    side: 'salesman',
    single: salesman.modifyAndApproveOrderForSale,
    sequence: salesman.modifyAndApproveOrderSequencesForSale,
  },
} as const

type Agrees = (question: string) => Promise<boolean>

/** Books the orders of the guide. The order list then opens at its top, where the new orders are. */
export async function createOrders({ input }: OrderGuide): Promise<boolean> {
  if (!(await create(site.createOrderSequences, sequenceToCreate(input)))) return false
  useOrderStore().setBack2OrderList(true)
  return true
}

export async function createPlan(guide: OrderGuide): Promise<boolean> {
  return guide.save2stageList() && create(site.createOrderSchedule, planToCreate(guide.input))
}

async function create(flow: Readonly<Flow>, data: object): Promise<boolean> {
  const { stoppedAt } = await runFlow(flow, () => ({ data }))
  return !stoppedAt
}

/** Sends a change; its flow also leads back to where the guide was opened. */
async function change({ input }: OrderGuide, way: keyof typeof CHANGES): Promise<void> {
  const { side, single, sequence } = CHANGES[way]
  const data = input.sequence ? sequenceToModify(side, input) : orderToModify(side, input)
  await runFlow(input.sequence ? sequence : single, () => ({ taskID: input.orders[0]?.taskID, data }))
}

export function approveOrders(guide: OrderGuide): Promise<void> {
  return change(guide, 'modifyAndApproveOrderForSale')
}

/** The plant has to approve a customer's change to an approved order again, so he is asked whether he wants that. */
export async function modifyOrders(guide: OrderGuide, agrees: Agrees): Promise<void> {
  const { orders, role } = guide.input
  const isApproved = orders.some(({ state }) => state !== 'pts_signing')
  if (role !== 'customer') return change(guide, isApproved ? 'modifyApprovedOrderForSale' : 'modifyOrder')
  const subject = orders.length > 1 ? '当前订单序列有待计划的订单，提交修改后' : '待计划的订单提交修改后'
  if (!isApproved || (await agrees(`${subject}，将由厂商重新审核，是否继续?`)))
    await change(guide, 'modifyOrderForCustomer')
}
