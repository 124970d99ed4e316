import type { AppVm } from '@/store/appBus'
import type { OrderAlteration, OrderSequenceBody } from '@/store/records/order'
import { notify } from '@/store/notify'
import type { ApiActionPayload, ApiEnvelope, ListPayload } from '@/store/types'
import { DebugLog } from '@/util/debugLog'
import { getCopy } from '@/util/values'
import type { StepInput } from '../types'
import { showSent } from './msg'
import { step, STOP, type StepContext } from '../parts/step'

/** Ends every flow that reaches it. At present, no flow contains this step. */
export const funcOpenOrder = step({ needsInput: false, onFailure: 'end', run: () => STOP })

/** Reloads the current order, also in the list, and selects its project. */
export const funcFetchOrderInfoByOID = step({
  onFailure: 'end',
  isDisplayStep: true,
  async run(root, _params, options) {
    const { data: order } = await root.fetchOrderByOID({ id: root.getOrderOID() }, options)
    root.setProjectOID(order)
  },
})

export const funcFetchOrderInfoListByOIDs = step<'fetchOrderInfoListByOIDs'>({
  onFailure: 'endWithException',
  isDisplayStep: true,
  async run(root, params) {
    const replies = await Promise.all((params.taskIDs ?? []).map((id) => root.readOrder({ id })))
    params.orderInfoList = getCopy(replies.map(({ data }) => data))
  },
})

/**
 * Loads the sequence of an order. If there is none, the screen treats the order as a single one. After other errors, the
 * flow also continues, but the screen does not open the order.
 */
export const funcFetchOrderSequences = step<'fetchOrderSequences'>({
  onFailure: 'continueWithException',
  isDisplayStep: true,
  async run(root, { taskID }) {
    await root.fetchOrderSequences({ data: { filter: { taskID } } })
  },
})

export const funcCreateOrder = step<'createOrder'>({
  onFailure: 'end',
  async run(root, { data: orders = [] }) {
    await Promise.all(orders.map((order) => root.createOrder({ data: order })))
    notify('订单提交成功', 'success')
  },
})

export const funcCreateOrderSchedule = step<'createOrderSchedule'>({
  onFailure: 'endWithException',
  async run(root, { data }) {
    await root.createOrderSchedule({ data })
    notify('创建订单自动创建计划成功', 'success')
  },
})

export const funcCreateOrderSequences = sequenceStep(
  (count) => `创建${count}个订单成功`,
  (root, payload) => root.createOrderSequences(payload),
)
export const funcModifyOrderSequences = sequenceStep(
  (count) => `修改${count}个订单成功`,
  (root, payload) => root.modifyOrderSequences(payload),
)
export const funcModifyOrderSequencesForCustomer = sequenceStep(
  (count) => `修改${count}个订单成功`,
  (root, payload) => root.modifyOrderSequencesForCustomer(payload),
)
export const funcModifyApprovedOrderSequencesForSale = sequenceStep(
  (count) => `修改${count}个订单成功`,
  (root, payload) => root.modifyApprovedOrderSequencesForSale(payload),
)
export const funcModifyAndApproveOrderSequencesForSale = sequenceStep(
  (count) => `修改${count}个订单成功，并审核通过`,
  (root, payload) => root.approveSequenceOrder(payload),
)

export const funcModifyOrder = sendStep<'modifyOrder'>('订单修改成功', (root, { taskID, data }) =>
  root.modifyOrder({ id: taskID, data }),
)
export const funcModifyOrderForCustomer = sendStep<'modifyOrderForCustomer'>('订单修改成功', (root, { taskID, data }) =>
  root.modifyOrderForCustomer({ id: taskID, data }),
)
export const funcModifyApprovedOrderForSale = sendStep<'modifyApprovedOrderForSale'>(
  '订单修改成功',
  (root, { taskID, data }) => root.modifyApprvedOrderForSale({ id: taskID, data }),
)
export const funcModifyAndApproveOrderForSale = sendStep<'modifyAndApproveOrderForSale'>(
  '修改并审核通过',
  (root, { taskID, data }) => root.approveOrder({ id: taskID, data }),
  'endWithException',
)

export const funcCustomerTerminateOrder = sendStep<'customerTerminateOrder'>('订单中止成功', (root, { id, data }) =>
  root.customerTerminateOrder({ id, data }),
)
export const funcSalesmanTerminateOrder = sendStep<'salesmanTerminateOrder'>('订单中止成功', (root, { id, data }) =>
  root.salesmanTerminateOrder({ id, data }),
)

export const funcAlterOrder = sendStep<'alterOrder'>('订单变更申请发送成功', (root, { data }) =>
  root.alterOrder({ data }),
)

/** Withdraws a request to alter an order. The user can then send another one. */
export const funcCancelOrderAlter = sendStep<'cancelOrderAlter'>(
  '订单变更撤回成功',
  async (root, { id, taskID = '' }) => {
    await root.cancelOrderAlter({ id })
    root.removeLastAlterForOrder({ value: { taskID } })
  },
)

export const funcFetchAlterHistory = alterHistoryStep((root, payload) => root.fetchAlterHistoryForRefresh(payload))
export const funcAppendAlterHistory = alterHistoryStep((root, payload) => root.fetchAlterHistoryForAppend(payload))

/** Confirms that the site is ready for the pour. */
export const funcSendAppointmentConfirm = step<'SendAppointmentConfirm'>({
  onFailure: 'endWithResult',
  async run(root, params) {
    await root.submitOrderConfirmation({ id: params.id, data: await params.mCreateMsgBody?.() })
    showSent(params, '消息已确认')
  },
})

/** Creates a step that sends the screen's input and shows a success message. */
function sendStep<Name extends keyof StepInput>(
  text: string,
  send: (root: AppVm, params: StepContext<Name>) => Promise<unknown>,
  onFailure: 'end' | 'endWithException' = 'end',
) {
  return step<Name>({
    onFailure,
    async run(root, params) {
      await send(root, params)
      notify(text, 'success')
    },
  })
}

/**
 * Creates a step that sends all orders of a sequence. It then reloads those that existed before, because the response
 * doesn't contain them.
 */
function sequenceStep(
  text: (count: number) => string,
  send: (root: AppVm, payload: ApiActionPayload<OrderSequenceBody>) => Promise<void>,
) {
  return step<'modifyOrderSequences'>({
    onFailure: 'endWithException',
    async run(root, { data = {} }) {
      await send(root, { data })
      const { tasks = [] } = data
      notify(text(tasks.length), 'success')
      for (const { taskID: id } of tasks) if (id) root.refreshOrder({ id }).catch(DebugLog.log)
    },
  })
}

/** Creates a step that loads one page of the requests to alter the current order. */
function alterHistoryStep(load: (root: AppVm, payload: ListPayload) => Promise<ApiEnvelope<OrderAlteration[]>>) {
  return step<'fetchAlterHistory'>({
    onFailure: 'endWithResult',
    isDisplayStep: true,
    async run(root, params) {
      const { data: rows } = await load(root, { id: root.getOrderOID(), data: params.data })
      if (rows.length > 0) params.count = (params.count ?? 0) + rows.length
      params.loadingText = rows.length > 0 ? '加载成功' : '已经到底了'
      params.loadingFlag = 1
    },
    handleFailure: (params) => (params.loadingFlag = 2),
  })
}
