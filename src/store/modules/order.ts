import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { ALTERABLE_ORDER_STATES, UNOPENED_ORDER_STATES } from '@/config/vocabulary/orders'
import { IsoDateUtil } from '@/util/isoDateUtil'
import { matchesSent } from '@/util/matchesSent'
import { getCopy, encodePathSegment } from '@/util/values'
import { appendRows, emptyList, mergeRow, setRows } from '../actions/lists'
import {
  getExpectedSchedule,
  getExpectedBooking,
  ORDER_LISTS,
  getExpectedPlan,
  type ExpectedOrder,
} from '../actions/expectedOrder'
import type {
  Order,
  OrderAlteration,
  OrderAlterationBody,
  OrderArrangeBody,
  OrderBody,
  OrderCancelBody,
  OrderOpenBody,
  OrderOption,
  OrderRearrangeBody,
  OrderReserveBody,
  OrderSequence,
  OrderSequenceBody,
  OrderState,
  SiteConfirmationBody,
} from '../records/order'
import type { StatisticsRow } from '../records/statistics'
import { CONFIRM_REORDER, CONFIRM_RESEND, type FindSimilar, type SimilarRecord } from '../requests/createRequests'
import { SILENT_READ, findTransitionOutcome, type FindOutcome } from '../requests/findOutcome'
import { request, requestRaw, type RequestOptions } from '../requests/request'
import { requestAll } from '../requests/requestAll'
import { emptySearch } from '../searchData'
import { storeResponse } from '../requests/storeResponse'
import type { ApiActionPayload, ApiEnvelope, ListPayload, Value } from '../types'
import { useLoginStore } from './login'
import { useRightStore } from './right'

/** Search of the dispatcher's board of running orders. */
export interface OrderScheduleSearch {
  keyword: string
  /** Codes of order states and pouring methods. */
  filter: { state: string[]; pourWay: string[] }
  /** Sort parameter of the query. If empty, the newest orders come first. */
  sort: string
  showHasWaybill: boolean
  /** Sort options that the board applies itself, without the server. */
  pumpFirst_sort?: boolean
  residualCA_sort?: boolean
  waybillsCount_sort?: boolean
}

type OrderReply = ApiEnvelope<Order>
type Orders = ApiEnvelope<Order[]>
type Alterations = ApiEnvelope<OrderAlteration[]>

function initialState() {
  const search = () => emptySearch('state', 'pourWay', 'arrangeTime')
  return {
    orderOption: '' as OrderOption | '',
    orders: { ...emptyList<Order>(), gatherResult: { count: 0, scheduledCa: 0 as number | string } },
    /** The current order with all its fields. */
    orderInfo: null as Order | null,
    nowOrderID: null as string | null,
    /** The orders that a form shows. They may be neither the current order nor in the list. */
    ordersInForm: [] as Order[],
    statis: { data: [] as StatisticsRow[] },
    orderSearchData: {
      sale: search(),
      customer: search(),
      material: search(),
      scheduler: search(),
      senior: search(),
    },
    orderOfScheduleSearchData: {
      keyword: '',
      filter: { state: [], pourWay: [] },
      sort: '',
      showHasWaybill: false,
    } as OrderScheduleSearch,
    orderOfPlanSearchData: search(),
    alterHistory: emptyList<OrderAlteration>(),
    orderSequences: { data: [] } as ApiEnvelope<OrderSequence[]>,
    /** True after the user has sent new orders: the order list then opens at its top. */
    back2orderList: false,
  }
}

type State = ReturnType<typeof initialState>

/** Orders, and all actions on them from creation to completion. */
export const useOrderStore = defineStore('order', {
  state: initialState,

  getters: {
    getOrderOption: (state) => state.orderOption,
    getAllOrder: (state) => state.orders.data,
    getOrdersTotal: (state) => state.orders.total ?? undefined,
    /** The number of orders to display. Unlike `getOrdersTotal`, it may leave out cancelled ones: see `fetchFirstPage`. */
    getOrderCount: (state) => state.orders.gatherResult.count,
    getOrderScheduledCA: (state) => state.orders.gatherResult.scheduledCa,
    getOrderInfo: (state) => state.orderInfo ?? undefined,
    getOrderOID: (state) => state.nowOrderID ?? undefined,
    getOrderStatis: (state) => state.statis.data,
    getOrderSearchData: (state) => state.orderSearchData,
    getOrderOfScheduleSearchData: (state) => state.orderOfScheduleSearchData,
    getOrderOfPlanSearchData: (state) => state.orderOfPlanSearchData,
    getOrderSequences: (state) => state.orderSequences.data,
    getAlterHistory: (state) => state.alterHistory.data,
    getBack2OrderList: (state) => state.back2orderList,
  },

  actions: {
    setOrderOption(option: OrderOption | ''): void {
      this.orderOption = option
    },
    setBack2OrderList(back: boolean): void {
      this.back2orderList = back
    },
    setOrderSearchData(searches: State['orderSearchData']): void {
      this.orderSearchData = searches
    },
    setOrderOfScheduleSearchData(search: OrderScheduleSearch): void {
      this.orderOfScheduleSearchData = search
    },
    setOrderOfPlanSearchData(search: State['orderOfPlanSearchData']): void {
      this.orderOfPlanSearchData = search
    },

    setOrderOID({ taskID }: Pick<Order, 'taskID'>): void {
      this.nowOrderID = taskID
    },
    setOrderInfo({ value }: Value<OrderReply>): void {
      this.orderInfo = { ...value.data }
      mergeRow(this.orders.data, value.data, 'taskID')
    },
    clearOrderInfo(): void {
      this.orderInfo = null
    },
    fetchOrderByOID(payload: ApiActionPayload, options?: { tip: boolean }): Promise<OrderReply> {
      // Clear the previous order. Otherwise the screen would show it under the new order's number.
      const onFailure = () => this.clearOrderInfo()
      return storeResponse(this.readOrder(payload, { slot: 'orderInfo', onFailure, ...options }), this.setOrderInfo)
    },
    /** Returns an order without changing the store. */
    readOrder(payload: ApiActionPayload, options?: Partial<RequestOptions>): Promise<OrderReply> {
      const url = `${ApiEndpoints.PRD_TASK_QUERY_URL}/${encodePathSegment(payload.id)}`
      return request(payload, { url, prefix: 'order:', expects: 'record', ...options })
    },
    /** Returns orders without changing the store, for boards that keep their own list. */
    readOrders(payload: ListPayload): Promise<Orders> {
      return requestOrders(payload)
    },
    /** Reloads an order and updates it in the store. Shows no error message. */
    async refreshOrder(payload: ApiActionPayload): Promise<Order> {
      const { data } = await this.readOrder(payload, SILENT_READ)
      this.setOrderByOID(data)
      return data
    },

    /**
     * Replaces the rows with the first page. `totals` has the number and the volume of the orders to display, if they
     * differ from those of the list. The volume is rounded to one decimal.
     */
    setOrders({ value, totals = value }: Value<Orders> & { totals?: Orders }): void {
      const sum = totals.gatherResult?.scheduledCa
      setRows(this.orders, value)
      this.orders.gatherResult = { count: totals.total ?? 0, scheduledCa: sum ? sum.toFixed(1) : 0 }
    },
    appendOrders({ value }: Value<Orders>): void {
      appendRows(this.orders, value)
    },
    clearOrders(): void {
      this.orders.data = []
    },
    insertOrder({ value }: Value<OrderReply>): void {
      this.orders.data.unshift(getCopy(value.data))
    },
    modifyOrderData({ value }: Value<OrderReply>): void {
      this.setOrderByOID(value.data)
    },
    setOrdersInForm(orders: Order[]): void {
      this.ordersInForm = orders
      orders.forEach(this.setOrderByOID)
    },
    /** Updates an order in the list, and also in detail if it is the current one. */
    setOrderByOID(order: Partial<Order>): void {
      mergeRow(this.orders.data, order, 'taskID')
      if (order.taskID && order.taskID === this.orderInfo?.taskID) this.orderInfo = { ...this.orderInfo, ...order }
    },

    fetchOrdersForRefresh(payload: ListPayload): Promise<Orders> {
      return fetchFirstPage(payload)
    },
    fetchOrdersForAppend(payload: ListPayload): Promise<Orders> {
      return fetchNextPage(payload)
    },
    fetchOrdersForRefreshForCustomer(payload: ListPayload): Promise<Orders> {
      const url = `${ApiEndpoints.PRD_TASK_WORKER_MANAGER_URL}/${encodePathSegment(payload.id)}`
      // Customers see the statistics of their project instead of the totals.
      return storeResponse(requestOrders(payload, url), this.setOrders)
    },
    fetchOrdersForAppendForCustomer(payload: ListPayload): Promise<Orders> {
      return fetchNextPage(payload, `${ApiEndpoints.PRD_TASK_WORKER_MANAGER_URL}/${encodePathSegment(payload.id)}`)
    },
    fetchOrdersForRefreshForSalesman(payload: ListPayload): Promise<Orders> {
      return fetchFirstPage(payload, `${ApiEndpoints.PRD_TASK_SALES_URL}/${encodePathSegment(payload.id)}`)
    },
    fetchOrdersForAppendForSalesman(payload: ListPayload): Promise<Orders> {
      return fetchNextPage(payload, `${ApiEndpoints.PRD_TASK_SALES_URL}/${encodePathSegment(payload.id)}`)
    },

    setOrderStatis({ value }: Value<StatisticsRow[]>): void {
      this.statis.data = value
    },
    fetchOrderStatis(payload: ApiActionPayload): Promise<StatisticsRow[]> {
      const options = { url: ApiEndpoints.STATIS_URL, prefix: 'order:', slot: 'orderStatis' } as const
      return storeResponse(requestAll(payload, options), this.setOrderStatis)
    },

    createOrder(payload: ApiActionPayload<OrderBody>): Promise<OrderReply> {
      const responsePromise = request<Order>(payload, {
        url: ApiEndpoints.PRD_TASK_URL,
        method: 'post',
        prefix: 'order:',
        expects: 'record',
        confirmResend: CONFIRM_REORDER,
      })
      return storeResponse(responsePromise, this.insertOrder)
    },
    /** Changes an order that is not approved yet. For approved ones, there is `modifyApprvedOrderForSale`. */
    modifyOrder(payload: ApiActionPayload<OrderBody>): Promise<OrderReply> {
      return changeOrder(payload, ApiEndpoints.PRD_TASK_URL, { method: 'put', ...getExpectedBooking(payload.data) })
    },
    /** Changes an order for a customer. If it was already approved, the plant has to approve it again. */
    modifyOrderForCustomer(payload: ApiActionPayload<OrderBody>): Promise<OrderReply> {
      return changeOrder(payload, ApiEndpoints.CUSTOMER_MODIFY_PRD_TASK_URL, {
        to: 'pts_signing',
        ...getExpectedBooking(payload.data),
      })
    },
    modifyApprvedOrderForSale(payload: ApiActionPayload<OrderBody>): Promise<OrderReply> {
      return changeOrder(payload, ApiEndpoints.SALE_MODIFY_PRD_TASK_URL, getExpectedBooking(payload.data))
    },

    /** Approves an order. If `data` is empty, it is approved as the customer booked it. */
    approveOrder(payload: ApiActionPayload<OrderBody>): Promise<OrderReply> {
      return changeOrderState(payload, 'approve', { to: 'pts_arranging', ...getExpectedBooking(payload.data) })
    },
    unapproveOrder(payload: ApiActionPayload): Promise<OrderReply> {
      return changeOrderState(payload, 'unapprove', { data: null, to: 'pts_signing' })
    },
    customerTerminateOrder(payload: ApiActionPayload<OrderCancelBody>): Promise<OrderReply> {
      return changeOrderState(payload, 'customer-cancel', { to: 'pts_cancelled' })
    },
    salesmanTerminateOrder(payload: ApiActionPayload<OrderCancelBody>): Promise<OrderReply> {
      return changeOrderState(payload, 'salesman-cancel', { to: 'pts_cancelled' })
    },
    scheduleTerminateOrder(payload: ApiActionPayload<OrderCancelBody>): Promise<OrderReply> {
      return changeOrderState(payload, 'cancel', { to: 'pts_cancelled' })
    },
    /** Saves the dispatcher's plan for an approved order. */
    reserveOrder(payload: ApiActionPayload<OrderReserveBody>): Promise<OrderReply> {
      return changeOrderState(payload, 'reserve', getExpectedPlan(payload.data))
    },
    scheduleOrder(payload: ApiActionPayload<OrderArrangeBody>): Promise<OrderReply> {
      return changeOrderState(payload, 'arrange', { to: 'pts_proportioning', ...getExpectedSchedule(payload.data) })
    },
    rearrangeOrder(payload: ApiActionPayload<OrderRearrangeBody>): Promise<OrderReply> {
      return changeOrderState(payload, 'rearrange', getExpectedSchedule(payload.data))
    },
    cancelArrangeOrder(payload: ApiActionPayload<{ remark: string }>): Promise<OrderReply> {
      return changeOrderState(payload, 'unarrange', { to: 'pts_arranging' })
    },
    /** Starts the supply of an order. */
    immediatelyStartOrder(payload: ApiActionPayload<OrderOpenBody>): Promise<OrderReply> {
      const { reportCA: reportCa, arrangeCPH: scheduledEcph } = payload.data ?? {}
      return changeOrderState(payload, 'open', { to: 'pts_opening', sent: { reportCa, scheduledEcph } })
    },
    async submitOrderConfirmation(payload: ApiActionPayload<SiteConfirmationBody>): Promise<unknown> {
      return requestRaw(payload, {
        url: `${ApiEndpoints.PRD_TASK_ACTION_URL}/submitconfirmation/${encodePathSegment(payload.id)}`,
        method: 'post',
        prefix: 'message:',
        // Only detects a conflict: once the supply has started, the site can no longer confirm.
        findOutcome: findTransitionOutcome({
          seen: 'unopened',
          ...orderReader(payload.id),
          stateOf: ({ state }) => (UNOPENED_ORDER_STATES.includes(state) ? 'unopened' : state),
        }),
      })
    },

    async alterOrder(payload: ApiActionPayload<OrderAlterationBody>): Promise<void> {
      // Only detects a conflict: the order's state may no longer allow changes.
      const findOutcome = findTransitionOutcome({
        seen: 'alterable',
        ...orderReader(payload.data?.taskID),
        stateOf: ({ state }) => (ALTERABLE_ORDER_STATES.includes(state) ? 'alterable' : state),
      })
      const options = { url: ApiEndpoints.PRD_TASK_CHANGE_URL, method: 'post', prefix: 'order:' } as const
      await requestRaw<unknown>(payload, { ...options, confirmResend: CONFIRM_RESEND, findOutcome })
    },
    setOrderAlter({ value }: Value<OrderAlteration>): void {
      mergeRow(this.alterHistory.data, value, 'taskChangeID')
    },
    async cancelOrderAlter(payload: ApiActionPayload): Promise<ApiEnvelope<OrderAlteration>> {
      const url = `${ApiEndpoints.PRD_TASK_CANCEL_CHANGE_URL}/${encodePathSegment(payload.id)}`
      const read = async () => {
        const { data } = await requestAlterations(
          { data: { filter: { taskChangeID: String(payload.id) } } },
          SILENT_READ,
        )
        return data.find(({ taskChangeID }) => taskChangeID === payload.id)
      }
      const show = (value: OrderAlteration) => this.setOrderAlter({ value })
      // Change requests have no state. The service marks a withdrawn one with the remark "撤回变更".
      const stateOf = ({ processTime, processRemark }: OrderAlteration) =>
        IsoDateUtil.judgeDateIsValid(processTime) ? processRemark : 'open'
      const reply = await request<OrderAlteration>(payload, {
        url,
        method: 'put',
        prefix: 'order:',
        data: null,
        expects: 'record',
        findOutcome: findTransitionOutcome({ seen: 'open', to: '撤回变更', read, show, stateOf }),
      })
      this.setOrderAlter({ value: reply.data })
      return reply
    },
    setAlterHistory({ value }: Value<Alterations>): void {
      setRows(this.alterHistory, value)
    },
    appendAlterHistory({ value }: Value<Alterations>): void {
      appendRows(this.alterHistory, value)
    },
    fetchAlterHistoryForRefresh(payload: ListPayload): Promise<Alterations> {
      return storeResponse(requestAlterations(payload), this.setAlterHistory)
    },
    fetchAlterHistoryForAppend(payload: ListPayload): Promise<Alterations> {
      return storeResponse(requestAlterations(payload), this.appendAlterHistory)
    },

    createOrderSequences(payload: ApiActionPayload<OrderSequenceBody>): Promise<void> {
      return sendSequence(payload, ApiEndpoints.PRD_TASK_SEQUENCE_URL, {
        method: 'post',
        confirmResend: CONFIRM_REORDER,
        findSimilar: findSimilarOrders,
      })
    },
    modifyOrderSequences(payload: ApiActionPayload<OrderSequenceBody>): Promise<void> {
      return changeSequenceState(payload, ApiEndpoints.PRD_TASK_SEQUENCE_URL, 'pts_signing')
    },
    modifyOrderSequencesForCustomer(payload: ApiActionPayload<OrderSequenceBody>): Promise<void> {
      return changeSequenceState(payload, ApiEndpoints.CUSTOMER_PRD_TASK_SEQUENCE_URL, 'pts_signing')
    },
    modifyApprovedOrderSequencesForSale(payload: ApiActionPayload<OrderSequenceBody>): Promise<void> {
      return changeSequenceState(payload, ApiEndpoints.SALE_PRD_TASK_SEQUENCE_URL, 'pts_arranging')
    },
    approveSequenceOrder(payload: ApiActionPayload<OrderSequenceBody>): Promise<void> {
      return changeSequenceState(payload, ApiEndpoints.PRD_TASK_SEQUENCE_ACTIONS_APPROVE_URL, 'pts_arranging', 'order:')
    },
    setOrderSequences({ value }: Value<ApiEnvelope<OrderSequence[]>>): void {
      this.orderSequences = value
    },
    /** Loads the sequence that an order belongs to. The list is empty if the order isn't part of one. */
    fetchOrderSequences(
      payload: ApiActionPayload<{ filter: { taskID?: string } }>,
    ): Promise<ApiEnvelope<OrderSequence[]>> {
      const responsePromise = request<OrderSequence[]>(payload, {
        url: ApiEndpoints.PRD_TASK_SEQUENCE_QUERY_URL,
        prefix: 'ordersequences:',
        expects: 'rows',
        // Without the right to read sequences, or at a plant without them, users change each order separately.
        getDefaultResponse: ({ isForbidden, response }) =>
          isForbidden || response?.status === 404 ? { data: [] } : undefined,
      })
      return storeResponse(responsePromise, this.setOrderSequences)
    },
  },
})

/** Shorter than for other requests, because the rows wait for the totals. */
const TOTALS_TIMEOUT_MS = 10_000

function requestOrders(
  payload: ListPayload,
  url: string = ApiEndpoints.PRD_TASK_QUERY_URL,
  options?: Partial<RequestOptions>,
): Promise<Orders> {
  return request(payload, { url, prefix: 'order:', expects: 'rows', ...options })
}

/**
 * Loads the first page and the totals. A search for a keyword also finds cancelled orders, which don't count unless there
 * are no others, or the totals fail to load.
 */
async function fetchFirstPage(payload: ListPayload, url?: string): Promise<Orders> {
  const totalsRequest = requestTotals(payload, url).catch(() => undefined)
  const [totals, value] = await Promise.all([totalsRequest, requestOrders(payload, url)])
  useOrderStore().setOrders({ value, totals: totals?.total ? totals : value })
  return value
}

/** Loads the totals without cancelled orders. Returns undefined if the query includes none, or nothing else. */
async function requestTotals(payload: ListPayload, url?: string): Promise<Orders | undefined> {
  const { keyword, filter } = payload.data ?? {}
  const states = keyword && Array.isArray(filter?.state) ? (filter.state as OrderState[]) : []
  const state = states.filter((one) => one !== 'pts_cancelled')
  if (!state.length || state.length === states.length) return undefined
  const data = { ...payload.data, limit: 1, filter: { ...filter, state } }
  return requestOrders({ ...payload, data }, url, { tip: false, timeout: TOTALS_TIMEOUT_MS })
}

function fetchNextPage(payload: ListPayload, url?: string): Promise<Orders> {
  return storeResponse(requestOrders(payload, url), useOrderStore().appendOrders)
}

interface OrderChange extends ExpectedOrder {
  /** The state that the order moves to. */
  to?: OrderState
  method?: 'put'
  data?: null
}

/** Performs an action on an order. Most actions change its state. */
function changeOrderState(payload: ApiActionPayload, action: string, options?: OrderChange): Promise<OrderReply> {
  return changeOrder(payload, `${ApiEndpoints.PRD_TASK_ACTION_URL}/${action}`, options)
}

async function changeOrder(
  payload: ApiActionPayload,
  base: string,
  { to, sent = payload.data, lists, ...options }: OrderChange = {},
): Promise<OrderReply> {
  const { id } = payload
  const orders = useOrderStore()
  const before = findShownOrder(id)
  const reply = await request<Order>(payload, {
    url: `${base}/${encodePathSegment(id)}`,
    method: 'post',
    prefix: 'order:',
    expects: 'record',
    findOutcome: findTransitionOutcome({
      seen: before?.state,
      before,
      to,
      sent,
      lists,
      stateOf: ({ state }) => state,
      ...orderReader(id),
    }),
    ...options,
  })
  orders.modifyOrderData({ value: reply })
  return reply
}

/** Returns the `read` and `show` functions that `findTransitionOutcome` needs for an order. */
function orderReader(id: ApiActionPayload['id']) {
  const { readOrder, setOrderByOID: show } = useOrderStore()
  return { read: async () => (await readOrder({ id }, SILENT_READ)).data, show }
}

/** Returns an order from the store, as the user currently sees it. */
function findShownOrder(id: ApiActionPayload['id']): Order | undefined {
  const { getOrderInfo, getAllOrder, ordersInForm } = useOrderStore()
  return [getOrderInfo, ...getAllOrder, ...ordersInForm].find((order) => order?.taskID === id)
}

/** Finds the newest orders of the same project, without the cancelled ones. */
async function findSimilarOrders({
  tasks = [],
  etCustomerBegin: estimatedTime,
}: OrderSequenceBody): Promise<SimilarRecord[]> {
  const { contractID, constructionSite, strengthNo, estimatedVolume } = tasks[0] ?? {}
  const payload = { data: { sort: '-createTime', limit: 20, filter: { contractID } } }
  const { data } = await requestOrders(payload, getOwnOrdersUrl(), SILENT_READ)
  const sent = { constructionSite, strengthNo, estimatedVolume, estimatedTime }
  const count = tasks.length > 1 ? `等${tasks.length}个订单` : ''
  return data
    .filter(({ state }) => state !== 'pts_cancelled')
    .map((order) => ({
      createTime: order.createTime,
      isSame: matchesSent(order, sent),
      description: `${order.constructionSite} ${order.estimatedVolume}方${count}。如需修改，请在订单中修改`,
    }))
}

/** Returns the URL of the list that the user's role sees in the app. */
function getOwnOrdersUrl(): string {
  const { getUserRoleGroup, getUserId } = useLoginStore()
  const role = getUserRoleGroup?.name
  const id = encodePathSegment(getUserId)
  if (role === 'customer') return `${ApiEndpoints.PRD_TASK_WORKER_MANAGER_URL}/${id}`
  const isManager = role !== 'sale' || useRightStore().judgeHasRight('salesman-login.manage')
  return isManager ? ApiEndpoints.PRD_TASK_QUERY_URL : `${ApiEndpoints.PRD_TASK_SALES_URL}/${id}`
}

function requestAlterations(
  payload: ListPayload,
  options?: Pick<RequestOptions, 'forSession' | 'tip'>,
): Promise<Alterations> {
  return request<OrderAlteration[]>(payload, {
    url: ApiEndpoints.PRD_TASK_CHANGE_URL,
    prefix: 'alterHistory:',
    expects: 'rows',
    ...options,
  })
}

async function sendSequence(
  payload: ApiActionPayload<OrderSequenceBody>,
  url: string,
  options?: {
    method?: 'post'
    confirmResend?: string
    findSimilar?: FindSimilar
    prefix?: 'order:'
    findOutcome?: FindOutcome<unknown>
  },
): Promise<void> {
  const { prefix = 'ordersequences:', ...rest } = options ?? {}
  await requestRaw(payload, { url, method: 'put', prefix, ...rest })
}

/** Changes all orders of a sequence together. Afterwards, they are all in the state `to`. */
async function changeSequenceState(
  payload: ApiActionPayload<OrderSequenceBody>,
  url: string,
  to: OrderState,
  prefix?: 'order:',
): Promise<void> {
  const { tasks = [], ...shared } = payload.data ?? {}
  const ids = tasks.map(({ taskID }) => taskID)
  const changes = tasks.map((task) => getExpectedBooking({ ...shared, ...task }))
  const shownOrders = ids.flatMap((id) => findShownOrder(id) ?? [])
  const shownStates = new Map(shownOrders.map(({ taskID, state }) => [taskID, state]))
  const keepsState = shownOrders.every(({ state }) => state === to)
  const findOutcome = findTransitionOutcome({
    seen: 'unchanged',
    before: shownOrders.length === ids.length ? shownOrders : undefined,
    to: keepsState ? 'unchanged' : to,
    sent: changes.map(({ sent }) => sent),
    lists: ORDER_LISTS.map((_, index) => changes.map(({ lists = [] }) => lists[index])),
    read: () => Promise.all(ids.map((id) => orderReader(id).read())),
    show: (orders) => orders.forEach(useOrderStore().setOrderByOID),
    /** If another user has changed the state of one order, this counts as a conflict for the whole sequence. */
    stateOf(orders) {
      if (orders.every(({ taskID, state }) => state === (shownStates.get(taskID) ?? state))) return 'unchanged'
      return orders.every(({ state }) => state === to) ? to : 'conflict'
    },
  })
  await sendSequence(payload, url, { prefix, findOutcome })
  for (const taskID of ids) useOrderStore().setOrderByOID({ taskID, state: to })
}
