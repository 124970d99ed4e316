import { beforeEach, describe, expect, it } from 'vitest'
import { pathOf } from '@devserver/app'
import { useLocalServer } from '@devserver/testing'
import { testStoreActions, type StoreActionCase } from '@/testing/storeActions'
import { signInAs, useTestStore } from '@/testing/testStore'
import { getCopy } from '@/util/values'
import type { Order, OrderState } from '../records/order'
import type { ApiActionPayload, ListQuery } from '../types'
import { useAppStore } from './app'
import { useCommentStore } from './comment'
import { useContractStore } from './contract'
import { useCustomerStore } from './customer'
import { useOrderStore } from './order'
import { useProjectStore } from './project'
import { useSaleorderStore } from './saleorder'
import { useTaskplanStore } from './taskplan'

const server = useLocalServer({ now: '2024-05-20T14:30:00+08:00' })
useTestStore()

const CUSTOMER = 'user0004'
const SALESMAN = 'user0005'
const ORDER = 'task-1'
const SEQUENCE = 'sequence-1'

/** An order of the customer. It is the only one in its sequence and in the store's list. */
let order: Order
beforeEach(() => {
  const { orders, sequences } = server.world
  const [seeded] = orders.rows
  if (!seeded) throw new Error('no orders')
  order = orders.add({ ...seeded, taskID: ORDER, contractID: 'contract0001', state: 'pts_signing' })
  sequences.add({ sid: SEQUENCE, tid: order.tid, sequenceTask: [{ taskSid: ORDER }] })
  useOrderStore().setOrders({ value: { data: [getCopy(order)], total: 1 } })
})

it('loading an order also updates it in the list', async () => {
  await signInAs('scheduler', server)
  order.scheduledCa = 77
  await useOrderStore().fetchOrderByOID({ id: ORDER })
  expect(useOrderStore().getAllOrder[0]).toMatchObject({ taskID: ORDER, scheduledCa: 77 })
})

type OrderAction =
  | 'modifyOrder'
  | 'modifyOrderForCustomer'
  | 'modifyApprvedOrderForSale'
  | 'approveOrder'
  | 'unapproveOrder'
  | 'customerTerminateOrder'
  | 'salesmanTerminateOrder'
  | 'scheduleTerminateOrder'
  | 'reserveOrder'
  | 'scheduleOrder'
  | 'rearrangeOrder'
  | 'cancelArrangeOrder'
  | 'immediatelyStartOrder'

const changes = { estimatedVolume: 70 }
const reason = { cancelReason: '改期', cancelRemark: '改期' }
const times = { arrangeTime: '2024-05-21T08:00:00+08:00', arrangeCA: 60, arrangeCPH: 30, remark: null }

const orderActions: [OrderAction, request: string, data: object, from: OrderState, to: OrderState, sent?: object][] = [
  ['modifyOrder', 'PUT prd-task', changes, 'pts_arranging', 'pts_signing'],
  ['modifyOrderForCustomer', 'POST prd-task/by-worker', changes, 'pts_arranging', 'pts_signing'],
  ['modifyApprvedOrderForSale', 'POST prd-task/by-salesman', { ecaSalesman: 70 }, 'pts_arranging', 'pts_arranging'],
  ['approveOrder', 'POST prd-task/actions/approve', {}, 'pts_signing', 'pts_arranging'],
  ['unapproveOrder', 'POST prd-task/actions/unapprove', { remark: '不发送' }, 'pts_arranging', 'pts_signing', {}],
  ['customerTerminateOrder', 'POST prd-task/actions/customer-cancel', reason, 'pts_signing', 'pts_cancelled'],
  ['salesmanTerminateOrder', 'POST prd-task/actions/salesman-cancel', reason, 'pts_arranging', 'pts_cancelled'],
  ['scheduleTerminateOrder', 'POST prd-task/actions/cancel', reason, 'pts_progressing', 'pts_cancelled'],
  ['reserveOrder', 'POST prd-task/actions/reserve', { ecaScheduler: 60 }, 'pts_arranging', 'pts_arranging'],
  ['scheduleOrder', 'POST prd-task/actions/arrange', { ...times, mixers: [] }, 'pts_arranging', 'pts_proportioning'],
  ['rearrangeOrder', 'POST prd-task/actions/rearrange', { ...times, Mixers: [] }, 'pts_progressing', 'pts_progressing'],
  ['cancelArrangeOrder', 'POST prd-task/actions/unarrange', { remark: '停电' }, 'pts_proportioning', 'pts_arranging'],
  ['immediatelyStartOrder', 'POST prd-task/actions/open', { reportCA: 10 }, 'pts_progressing', 'pts_opening'],
]

describe('the order list is updated after', () => {
  testStoreActions(
    server,
    'customer',
    orderActions.map(([name, expectedRequest, data, from, to, sent = data]) => ({
      name,
      run() {
        // Set the state only for the first call. The second one is refused, and must not change the list.
        if (server.requests().length === 0) order.state = from
        const action = useOrderStore()[name] as (payload: ApiActionPayload) => Promise<unknown>
        return action({ id: ORDER, data })
      },
      expectedRequest: [`${expectedRequest.replace(' ', ' ibase/api/v1/')}/${ORDER}`, sent],
      expectedState: [() => useOrderStore().getAllOrder[0]?.state, to],
      expectedError: ['order state error', '订单当前状态不允许取消'],
    })),
  )
})

const sequence = { sid: SEQUENCE, isHazy: 1 as const, tasks: [{ taskID: ORDER, estimatedVolume: 70 }] }
const wrongState: StoreActionCase['expectedError'] = ['order state error', '订单当前状态不允许进行该操作']

describe('sends', () => {
  testStoreActions(server, 'customer', [
    {
      name: 'a new order, and lists it first',
      run: () => useOrderStore().createOrder({ data: { contractID: 'contract0001', constructionSite: '屋面' } }),
      expectedRequest: ['POST ibase/api/v1/prd-task', { contractID: 'contract0001', constructionSite: '屋面' }],
      expectedState: [() => useOrderStore().getAllOrder.map((row) => row.constructionSite === '屋面'), [true, false]],
      expectedError: ['form invalid, cant commit', '当前表单填写有误, 提交失败'],
    },
    {
      name: 'a modified sequence',
      run: () => useOrderStore().modifyOrderSequences({ data: sequence }),
      expectedRequest: ['PUT ibase/api/v1/prd-task-sequence', sequence],
      expectedError: wrongState,
    },
    {
      name: 'a sequence modified by a customer',
      run: () => useOrderStore().modifyOrderSequencesForCustomer({ data: sequence }),
      expectedRequest: ['PUT ibase/api/v1/prd-task-sequence/by-worker', sequence],
      expectedError: wrongState,
    },
    {
      name: 'changes to an approved sequence',
      run() {
        order.state = 'pts_arranging'
        return useOrderStore().modifyApprovedOrderSequencesForSale({ data: sequence })
      },
      expectedRequest: ['PUT ibase/api/v1/prd-task-sequence/by-salesman', sequence],
      expectedError: wrongState,
    },
    {
      name: 'the approval of a sequence',
      run: () => useOrderStore().approveSequenceOrder({ data: sequence }),
      expectedRequest: ['PUT ibase/api/v1/prd-task-sequence/actions/approve', sequence],
      expectedError: ['order state error', '订单当前状态不允许取消'],
    },
    {
      name: 'the start of duty at a site',
      run() {
        order.contactMobileNo = ''
        return useCustomerStore().customerOnDuty({ id: ORDER })
      },
      expectedRequest: [`POST ibase/api/v1/prd-task/actions/worker/on-duty/${ORDER}`],
    },
    {
      name: 'the end of duty at a site',
      run() {
        order.contactMobileNo = '13800000004'
        return useCustomerStore().customerOffDuty({ id: ORDER })
      },
      expectedRequest: [`POST ibase/api/v1/prd-task/actions/worker/off-duty/${ORDER}`],
    },
  ])
})

const page: ListQuery = { sort: '-createTime', skip: 0, limit: 3 }
const sentPage = { ...page, skip: '0', limit: '3' }
const threeOrders: StoreActionCase['expectedState'] = [() => useOrderStore().getAllOrder.length, 3]
const projectQuery: ListQuery = { ...page, keyword: '工程' }

describe('fetches', () => {
  testStoreActions(server, 'sale', [
    {
      name: 'a page of orders',
      run: () => useOrderStore().fetchOrdersForRefresh({ id: SALESMAN, data: page }),
      expectedRequest: ['GET bills/api/v1/prd-task', sentPage],
      expectedState: threeOrders,
      expectedError: ['not found', '订单编号错误'],
    },
    {
      name: 'the orders of a customer',
      as: 'customer',
      run: () => useOrderStore().fetchOrdersForRefreshForCustomer({ id: CUSTOMER, data: page }),
      expectedRequest: [`GET bills/api/v1/prd-task-worker-manager/${CUSTOMER}`, sentPage],
      expectedState: threeOrders,
      expectedError: ['access denied', '没有权限'],
    },
    {
      name: 'the orders of a salesman',
      run: () => useOrderStore().fetchOrdersForRefreshForSalesman({ id: SALESMAN, data: page }),
      expectedRequest: [`GET bills/api/v1/prd-task-sales/${SALESMAN}`, sentPage],
      expectedState: threeOrders,
      expectedError: ['access denied', '没有权限'],
    },
    {
      name: 'all statistics, despite a limit',
      run: () => useOrderStore().fetchOrderStatis({ data: { limit: 10, filter: { period: 'yearly', obj: 'g' } } }),
      expectedRequest: ['GET ibase/api/v1/statistics', { limit: '-1', filter: { period: 'yearly', obj: 'g' } }],
      expectedState: [() => useOrderStore().getOrderStatis.length, 1],
      expectedError: ['access denied', '没有权限'],
    },
    {
      name: 'the sequence of an order',
      run: () => useOrderStore().fetchOrderSequences({ data: { filter: { taskID: ORDER } } }),
      expectedRequest: ['GET bills/api/v1/prd-task-sequence', { filter: { taskID: ORDER } }],
      expectedState: [() => useOrderStore().getOrderSequences[0]?.sid, SEQUENCE],
      expectedError: ['not found', undefined],
    },
    {
      name: 'projects by keyword',
      run: () => useProjectStore().fetchProjectForSearch({ data: projectQuery }),
      expectedRequest: ['GET bills/api/v1/sal-contract', { ...sentPage, keyword: '工程' }],
      expectedState: [() => useProjectStore().getProjectForSearchTotal, 3],
      expectedError: ['not found', '工程编号错误'],
    },
    {
      name: 'the projects of a salesman',
      run: () => useProjectStore().fetchSalesmanProject({ id: SALESMAN }),
      expectedRequest: [`GET bills/api/v1/salesman-contract/${SALESMAN}`],
      expectedState: [() => useProjectStore().getSalesmanProjectForSearchTotal, 7],
    },
    {
      name: 'a project',
      run: () => useProjectStore().fetchProjectByOID({ id: 'contract0001' }),
      expectedRequest: ['GET bills/api/v1/sal-contract/contract0001'],
      expectedState: [() => useProjectStore().getProjectInfo?.state, 'scs_progressing'],
    },
    {
      name: 'a construction company',
      run: () => useCustomerStore().fetchCustomerByOID({ id: 'customer0001' }),
      expectedRequest: ['GET base/api/v1/salcustomer/customer0001'],
      expectedState: [
        () => useCustomerStore().getCustomerInfo,
        expect.objectContaining({ customerID: 'customer0001' }),
      ],
    },
    {
      name: 'an evaluation form',
      run: () => useCommentStore().fetchCommentTemplateInfo({ data: { evaluationType: 'order' } }),
      expectedRequest: ['GET admin/api/v1/evaluation/template-bills', { evaluationType: 'order' }],
      expectedState: [() => useCommentStore().getCommentTemplateInfo?.items.length, 3],
      expectedError: ['not found', undefined],
    },
    {
      name: 'sales orders',
      as: 'dwn',
      run: () =>
        useSaleorderStore().fetchSaleOrderListForRefresh({
          data: { offset: 0, limit: 1, source: 'supplier', where: '{"status":["2"]}' },
        }),
      expectedRequest: [
        'GET bills/api/v1/order/info',
        { offset: '0', limit: '1', source: 'supplier', where: { status: ['2'] } },
      ],
      expectedState: [() => useSaleorderStore().getSaleOrderList.map(({ status }) => status), ['2']],
    },
    {
      name: 'a sales order',
      as: 'dwn',
      run: () => useSaleorderStore().fetchSaleOrderByID({ id: 'sale0001', data: { source: 'supplier' } }),
      expectedRequest: ['GET bills/api/v1/order/info/sale0001', { source: 'supplier' }],
      expectedState: [() => useSaleorderStore().getSaleOrderDetail?.id, 'sale0001'],
    },
    {
      name: 'the products of a sales order',
      as: 'dwn',
      run: () => useSaleorderStore().fetchSaleOrderProductListByID({ id: 'sale0001', data: { source: 'supplier' } }),
      expectedRequest: ['GET bills/api/v1/order/dtl/sale0001', { source: 'supplier' }],
      expectedState: [() => useSaleorderStore().getSaleOrderProductList.length > 0, true],
    },
  ])
})

describe('orders', () => {
  beforeEach(async () => {
    await signInAs('sale', server)
  })

  it('are loaded by page, and keep the total volume of the first page, rounded to one decimal', async () => {
    const store = useOrderStore()
    const gather = '["scheduledCa"]'
    for (const [index, row] of server.world.orders.rows.entries()) row.scheduledCa = index === 0 ? 12.345 : undefined
    const { total = 0 } = await store.fetchOrdersForRefresh({ data: { ...page, gather } })
    expect(store.getOrderScheduledCA).toBe('12.3')
    await store.fetchOrdersForAppend({ data: { ...page, skip: 3 } })
    expect([store.getAllOrder.length, store.getOrdersTotal, store.getOrderScheduledCA]).toEqual([6, total, '12.3'])
    expect(new Set(store.getAllOrder.map(({ taskID }) => taskID)).size).toBe(6)

    await store.fetchOrdersForAppend({ data: { ...page, skip: total } })
    expect(store.getAllOrder.length).toBe(6)
    await store.fetchOrdersForRefresh({ data: { ...page, gather, filter: { taskID: ORDER } } })
    expect([store.getAllOrder.length, store.getOrderScheduledCA]).toEqual([1, 0])
  })

  it('are counted without the cancelled ones that a search finds, unless it finds no others', async () => {
    const store = useOrderStore()
    const state = ['pts_signing', 'pts_cancelled']
    const [waiting, cancelled, refused] = server.world.orders.rows
    for (const row of server.world.orders.rows) row.constructionSite = ''
    Object.assign(waiting ?? {}, { constructionSite: '泵房', state: 'pts_signing', scheduledCa: 360 })
    for (const order of [cancelled, refused])
      Object.assign(order ?? {}, { constructionSite: '泵房', state: 'pts_cancelled', scheduledCa: 250 })
    const search = async (filter: Record<string, unknown>) => {
      await store.fetchOrdersForRefresh({ data: { ...page, gather: '["scheduledCa"]', keyword: '泵房', filter } })
      return [store.getAllOrder.length, store.getOrdersTotal, store.getOrderCount, store.getOrderScheduledCA]
    }
    expect(await search({ state })).toEqual([3, 3, 1, '360.0'])
    server.fail({ path: pathOf('PRD_TASK_QUERY_URL'), message: 'no totals', times: 1 })
    expect(await search({ state })).toEqual([3, 3, 3, '860.0'])
    expect(await search({ state, taskID: cancelled?.taskID })).toEqual([1, 1, 1, '250.0'])
  })

  it('are cleared from the detail view if the next one cannot be loaded', async () => {
    const store = useOrderStore()
    await store.fetchOrderByOID({ id: ORDER })
    expect(store.getOrderInfo?.taskID).toBe(ORDER)
    await expect(store.fetchOrderByOID({ id: 'no/such?order' })).rejects.toThrow()
    expect([store.getOrderInfo, useAppStore().snackbar.text]).toEqual([undefined, '订单编号错误'])
  })
})

it('creates, lists and deletes a plan for recurring orders', async () => {
  await signInAs('sale', server)
  const store = useTaskplanStore()
  const query: ListQuery = { sort: 'state,-createTime', limit: -1, filter: { 'prdTask.contractID': 'contract0001' } }
  const prdTask = { contractID: 'contract0001', constructionSite: '路面' }
  await store.createOrderSchedule({ data: { prdTask, beginTime: '2024-06-01', endTime: '2024-06-09', frequency: 2 } })
  await store.fetchOrderSchedules({ data: query })
  const [plan] = store.getOrderSchedules
  expect(plan).toMatchObject({ prdTask, frequency: 2 })

  await store.deleteOrderSchedule({ id: plan?.sid })
  await store.fetchOrderSchedules({ data: query })
  expect(store.getOrderSchedules).not.toContainEqual(plan)
})

it('creates a temporary contract, and shows the reason if one is rejected', async () => {
  await signInAs('sale', server)
  const contract = useContractStore()
  const data = { customerName: '新客户', projectName: '临时路面', distance: '12.0' }
  await contract.createTempContract({ data })
  await useProjectStore().fetchSalesmanProject({ id: SALESMAN })
  expect(useProjectStore().getSalesmanProjects.at(-1)).toMatchObject({
    projectName: '临时路面',
    customerName: '新客户',
  })

  const previous = contract.getContract
  await expect(contract.createTempContract({ data })).rejects.toThrow()
  expect([useAppStore().snackbar.text, contract.getContract]).toEqual(['合同名称已存在', previous])
})
