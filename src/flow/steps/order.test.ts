import { beforeEach, describe, expect, it } from 'vitest'
import type { DemoRole } from '@devserver/accounts'
import { useLocalServer } from '@devserver/testing'
import { useAppStore } from '@/store/modules/app'
import { useOrderStore } from '@/store/modules/order'
import { useProjectStore } from '@/store/modules/project'
import type { Order, OrderBody, OrderState } from '@/store/records/order'
import { signInAs, useTestStore } from '@/testing/testStore'
import { LocalStore } from '@/util/localStore'
import { registerEvents, startFuncList, type FlowResult } from '../engine'
import { EventNames } from '../eventNames'
import { FlowTable } from '../flowTable'
import { StepRegistry } from '../stepRegistry'
import type { FlowTemplate, StepParams } from '../types'

const server = useLocalServer({ now: '2024-05-20T14:30:00+08:00' })
useTestStore()
beforeEach(() => registerEvents(StepRegistry))

const { common, construction_manager: site, salesman } = FlowTable

interface Outcome extends StepParams, FlowResult {
  /** The message that the user sees at the end. */
  message: string
  /** The steps that returned a result, and those that reported a failure. */
  results: string[]
  failures: string[]
}

/** Runs a flow for a screen that passes the same input to each step. */
async function run(template: FlowTemplate, input: StepParams = {}): Promise<Outcome> {
  const outcome: Outcome = { message: '', results: [], failures: [] }
  useAppStore().setSnackBar({ value: { visible: false, color: '', text: '' } })
  const result = await startFuncList(
    {
      mSetParams(flow) {
        Object.assign(flow[0]?.params ?? {}, input)
        return flow
      },
      mGetResult(flow) {
        Object.assign(outcome, flow[0]?.params)
        outcome.results.push(flow[0]?.id ?? '')
        return flow
      },
      mExceptionHandler: (flow) => void outcome.failures.push(flow[0]?.id ?? ''),
    },
    template,
  )
  return { ...outcome, ...result, message: useAppStore().snackbar.text }
}

/** Returns the message that the user sees after a single action. */
async function waitForMessage(action: Promise<unknown>): Promise<{ message: string }> {
  useAppStore().setSnackBar({ value: { visible: false, color: '', text: '' } })
  await action.catch(() => undefined)
  return { message: useAppStore().snackbar.text }
}

const customerTimes = { etCustomerBegin: '2024-05-22T06:00:00+08:00', etCustomerEnd: '2024-05-22T12:00:00+08:00' }
const laterTimes = { estimatedTime: '2024-05-23T06:00:00+08:00', etCustomerEnd: '2024-05-23T12:00:00+08:00' }

function createStageBody(constructionSite: string): OrderBody {
  return {
    contractID: 'contract0001',
    constructionSite,
    strengthNo: 'C30',
    pourWay: 'ptpw_self_dump',
    estimatedVolume: 60,
    targetVolume: 30,
  }
}

/** Creates three stages as the customer and makes the middle one the current order. */
async function createStages(): Promise<Order[]> {
  await signInAs('customer', server)
  const tasks = ['底板', '墙柱', '顶板'].map(createStageBody)
  const { message } = await run(site.createOrderSequences, { data: { tasks, isHazy: 1, remark: '', ...customerTimes } })
  expect(message).toBe('创建3个订单成功')
  const created = server.world.orders.rows.slice(-3)
  useOrderStore().setOrderOID({ taskID: created[1]?.taskID ?? '' })
  return created
}

const NOT_ALLOWED = '订单当前状态不允许取消'

it('moves an order through its states, and rejects actions that the current state does not allow', async () => {
  const stages = await createStages()
  const [, order] = stages
  if (!order) throw new Error('no order')
  const { taskID: id, prdSequenceTask } = order
  const tasks = stages.map(({ taskID }) => ({ taskID, slump: 200 }))
  const store = useOrderStore()
  const arrangement = { arrangeTime: laterTimes.estimatedTime, arrangeCA: 60, arrangeCPH: 30, mixers: [], remark: null }

  const actions = {
    changeStages: () =>
      run(site.modifyOrderSequencesForCustomer, { data: { sid: prdSequenceTask?.sid, tasks, ...laterTimes } }),
    change: () => run(site.modifyOrderForCustomer, { taskID: id, data: { estimatedVolume: 80 } }),
    approve: () => run(salesman.modifyAndApproveOrderForSale, { taskID: id, data: { ecaSalesman: 75 } }),
    changeApproved: () => run(salesman.modifyApprovedOrderForSale, { taskID: id, data: { ecaSalesman: 70 } }),
    unapprove: () => waitForMessage(store.unapproveOrder({ id })),
    arrange: () => waitForMessage(store.scheduleOrder({ id, data: arrangement })),
    cancelArrangement: () => waitForMessage(store.cancelArrangeOrder({ id, data: { remark: '停电' } })),
    alter: () => run(site.alterOrder, { data: { taskID: id, remark: '加一车', changes: '{"ca":90}' } }),
    cancel: () => run(site.terminateOrder, { id, data: { cancelReason: '改期', cancelRemark: '改期' } }),
  }
  // A repeated `approve` or `unapprove` succeeds, because the order already has the intended state.
  const expectedSteps: [DemoRole, keyof typeof actions, message: string, OrderState][] = [
    ['customer', 'changeStages', '修改3个订单成功', 'pts_signing'],
    ['customer', 'change', '订单修改成功', 'pts_signing'],
    ['sale', 'changeApproved', NOT_ALLOWED, 'pts_signing'],
    ['sale', 'unapprove', '', 'pts_signing'],
    ['sale', 'approve', '修改并审核通过', 'pts_arranging'],
    ['sale', 'approve', '修改并审核通过', 'pts_arranging'],
    ['sale', 'changeApproved', '订单修改成功', 'pts_arranging'],
    ['sale', 'unapprove', '', 'pts_signing'],
    ['sale', 'approve', '修改并审核通过', 'pts_arranging'],
    ['customer', 'alter', '状态已变更，请查看最新状态', 'pts_arranging'],
    ['scheduler', 'arrange', '', 'pts_proportioning'],
    ['customer', 'alter', '订单变更申请发送成功', 'pts_proportioning'],
    ['customer', 'change', NOT_ALLOWED, 'pts_proportioning'],
    ['customer', 'cancel', NOT_ALLOWED, 'pts_proportioning'],
    ['scheduler', 'cancelArrangement', '', 'pts_arranging'],
    ['customer', 'cancel', '订单中止成功', 'pts_cancelled'],
    ['customer', 'cancel', NOT_ALLOWED, 'pts_cancelled'],
    ['customer', 'changeStages', '订单当前状态不允许进行该操作', 'pts_cancelled'],
  ]

  const actualSteps: typeof expectedSteps = []
  for (const [role, actionName] of expectedSteps) {
    await signInAs(role, server)
    const { message } = await actions[actionName]()
    actualSteps.push([role, actionName, message, order.state])
  }
  expect(actualSteps).toEqual(expectedSteps)
  expect(order).toMatchObject({ estimatedVolume: 80, ecaSalesman: 75, estimatedTime: laterTimes.estimatedTime })
  expect([store.getOrderInfo?.state, useProjectStore().getProjectOID]).toEqual(['pts_cancelled', 'contract0001'])
})

describe('loading all stages of a sequence', () => {
  const path = '/bills/api/v1/prd-task'
  let taskIDs: string[]
  beforeEach(async () => {
    taskIDs = (await createStages()).map(({ taskID }) => taskID)
  })
  const loadStages = () => run(site.fetchOrderSequences, { taskID: taskIDs[1], taskIDs })
  const getTaskIDs = ({ orderInfoList = [] }: StepParams) => (orderInfoList as Order[]).map(({ taskID }) => taskID)

  it('returns them sorted, whichever response arrives first', async () => {
    server.fail({ path: `${path}/${taskIDs[0]}`, delay: 20 })
    expect(getTaskIDs(await loadStages())).toEqual(taskIDs)
    expect(useOrderStore().getOrderSequences[0]?.sequenceTask?.map(({ taskSid }) => taskSid)).toEqual(taskIDs)
  })

  it('tells the screen if there is no sequence, shows no message, and still loads the orders', async () => {
    server.fail({ path: `${path}-sequence`, message: 'order sequence not found' })
    const { failures, results, message } = await loadStages()
    expect([failures, results, message]).toEqual([['fetchOrderSequences'], ['fetchOrderInfoListByOIDs'], ''])
  })

  it('returns no stages if one of them cannot be loaded', async () => {
    server.fail({ path: `${path}/${taskIDs[2]}`, status: 500 })
    expect((await loadStages()).results).toEqual(['fetchOrderSequences'])
  })
})

describe('requests to alter an order', () => {
  let taskID: string
  const page = (count: number) => ({ count, data: { skip: count, limit: 2, filter: { taskID } } })

  beforeEach(async () => {
    await signInAs('customer', server)
    const order = server.world.orders.rows.find(({ state }) => state === 'pts_progressing')
    taskID = order?.taskID ?? ''
    useOrderStore().setOrderOID({ taskID })
    server.world.alterations.clear()
    for (const ca of [70, 80, 90]) {
      await run(site.alterOrder, { data: { taskID, remark: '加方', changes: JSON.stringify({ ca }) } })
    }
  })

  it('are loaded page by page', async () => {
    const pages = [
      await run(site.fetchAlterHistory, page(0)),
      await run(site.appendAlterHistory, page(2)),
      await run(site.appendAlterHistory, page(3)),
    ]
    expect(pages.map(({ count, loadingText }) => [count, loadingText])).toEqual([
      [2, '加载成功'],
      [3, '加载成功'],
      [3, '已经到底了'],
    ])
    expect(useOrderStore().getAlterHistory.length).toBe(3)

    server.fail({ path: '/ibase/api/v1/prd-task/changes', status: 500 })
    expect(await run(site.appendAlterHistory, page(3))).toMatchObject({ count: 3, loadingFlag: 2 })
  })

  it('allow a new request after they have been withdrawn', async () => {
    const app = useAppStore()
    for (const orderID of [taskID, 'another'])
      app.setLastAlterForOrder({ value: { taskID: orderID, time: 1, count: 1 } })
    await run(site.fetchAlterHistory, page(0))
    const id = useOrderStore().getAlterHistory[0]?.taskChangeID
    expect((await run(site.cancelOrderAlterForRefreshAlterHistroy, { id, taskID })).message).toBe('订单变更撤回成功')
    expect(useOrderStore().getAlterHistory[0]?.processRemark).toBe('撤回变更')
    // The first entry of a stored list is always empty.
    expect(app.getLastAlterForOrder().map((entry) => entry.taskID)).toEqual(['', 'another'])
    expect(LocalStore.get('lastAlterForOrder')).toBe(JSON.stringify(app.getLastAlterForOrder()))

    const alteration = server.world.alterations.find(id)
    if (alteration) alteration.processRemark = '失效'
    const result = await run(site.cancelOrderAlterForRefreshAlterHistroy, { id, taskID: 'another' })
    expect(result.message).toBe('状态已变更，请查看最新状态')
    expect(app.getLastAlterForOrder('another')).toMatchObject({ count: 1 })
  })
})

it.each([
  ['customer', site.terminateOrder, '订单中止成功'],
  ['sale', salesman.terminateOrder, '订单中止成功'],
  ['customer', site.sendAppointmentConfirm, '消息已确认'],
] as const)(
  'an action of the %s succeeds even if the data cannot be reloaded afterwards: %#',
  async (role, template, message) => {
    const [, order] = await createStages()
    if (order) order.state = 'pts_arranging'
    await signInAs(role, server)
    server.fail({ path: '/bills/api/v1/', method: 'GET', status: 500 })
    const input = { id: order?.taskID, data: { cancelReason: '改期' }, mCreateMsgBody: () => ({}) }
    const result = await run(template, input)
    expect([result.message, result.stoppedAt]).toEqual([message, undefined])
    expect(server.requests().at(-1)?.method).toBe('GET')
  },
)

it("tells the user whether the site's confirmation was accepted or the order's state has changed", async () => {
  const [order] = await createStages()
  const confirm = () =>
    // Runs only the step that sends the confirmation.
    run(site.sendAppointmentConfirm.slice(1, 2), {
      id: order?.taskID,
      mCreateMsgBody: () => Promise.resolve({ type: 'ptcdt_construction', params: '{}', attachments: [] }),
    })
  expect(await confirm()).toMatchObject({ message: '状态已变更，请查看最新状态', results: [] })
  if (order) order.state = 'pts_progressing'
  expect((await confirm()).message).toBe('消息已确认')
  expect(order?.prdTaskCheckStatus).toEqual([{ type: 'ptcdt_construction', state: 'ptcds_confirmed' }])
})

it('shows no success message if one of several orders is rejected', async () => {
  await signInAs('customer', server)
  const { eCreateOrder: id } = EventNames
  const create = (...data: OrderBody[]) => run([id], { data })
  expect((await create({ contractID: 'nowhere' }, createStageBody('底板'))).message).toBe('订单编号错误')
  expect((await create(createStageBody('墙柱'), createStageBody('顶板'))).message).toBe('订单提交成功')
})

it('creates a schedule for future orders, and tells the screen if it is rejected', async () => {
  await signInAs('customer', server)
  const plan = { prdTask: createStageBody('路面'), beginTime: '2024-06-01', endTime: '2024-06-09', frequency: 1 }
  expect((await run(site.createOrderSchedule, { data: plan })).message).toBe('创建订单自动创建计划成功')
  expect(server.world.batchPlans.rows.at(-1)?.prdTask.constructionSite).toBe('路面')
  expect((await run(site.createOrderSchedule, { data: {} })).failures).toEqual(['createOrderSchedule'])
})

it("merges both lists of a customer's projects, even if one request fails", async () => {
  await signInAs('customer', server)
  server.fail({ path: '/bills/api/v1/construction-manager-contract', status: 500, times: 2 })
  for (const count of [1, 3]) {
    await run(common.fetchCustomerProjects)
    expect(useProjectStore().getCustomerProjects).toHaveLength(count)
  }
})
