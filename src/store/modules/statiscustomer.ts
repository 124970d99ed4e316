import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { encodePathSegment } from '@/util/values'
import { emptyList, replaceRows, setRows } from '../actions/lists'
import type { Order } from '../records/order'
import type { StatisticsRow } from '../records/statistics'
import type { Waybill } from '../records/waybill'
import { request } from '../requests/request'
import { requestAll } from '../requests/requestAll'
import { storeResponse } from '../requests/storeResponse'
import type { ApiActionPayload, ApiEnvelope, ListPayload, Value } from '../types'

type Orders = ApiEnvelope<Order[]> & { scheduledCa?: number | null }
type Waybills = ApiEnvelope<Waybill[]>
type Rows = Value<StatisticsRow[]>

/** Data of the customer's home screen: project statistics, running orders, and trucks on their way. */
export const useStatiscustomerStore = defineStore('statiscustomer', {
  state: () => ({
    /** By month. */
    projectstatis: { data: [] as StatisticsRow[] },
    /** One row for the year. */
    projectstatisForCustomer: { data: [] as StatisticsRow[] },
    ordersForCustomer: { ...emptyList<Order>(), scheduledCa: null as number | null },
    waybillsForOrder: emptyList<Waybill>(),
  }),

  getters: {
    getProjectStatis: (state) => state.projectstatis.data,
    getProjectStatisForCustomer: (state) => state.projectstatisForCustomer.data,
    getAllOrderForCustomer: (state) => state.ordersForCustomer.data,
    getWaybillsForOrder: (state) => state.waybillsForOrder.data,
  },

  actions: {
    setProjectStatis({ value }: Rows): void {
      replaceRows(this.projectstatis.data, value)
    },
    fetchProjectStatis(payload: ApiActionPayload): Promise<StatisticsRow[]> {
      return storeResponse(requestStatistics(payload), this.setProjectStatis)
    },
    setProjectStatisForCustomer({ value }: Rows): void {
      replaceRows(this.projectstatisForCustomer.data, value)
    },
    fetchProjectStatisForCustomer(payload: ApiActionPayload): Promise<StatisticsRow[]> {
      return storeResponse(requestStatistics(payload), this.setProjectStatisForCustomer)
    },

    setOrdersForCustomer({ value }: Value<Orders>): void {
      const { data, total = null, scheduledCa = null } = value
      this.ordersForCustomer = { data: [...data], total, scheduledCa }
    },
    /** Loads the orders of the user `payload.id`. */
    fetchOrdersForCustomer(payload: ListPayload): Promise<Orders> {
      const responsePromise = request<Order[]>(payload, {
        url: `${ApiEndpoints.PRD_TASK_WORKER_MANAGER_URL}/${encodePathSegment(payload.id)}`,
        prefix: 'order:',
        expects: 'rows',
      })
      return storeResponse(responsePromise, this.setOrdersForCustomer)
    },

    setWaybillsForOrder({ value }: Value<Waybills>): void {
      setRows(this.waybillsForOrder, value)
    },
    /** Loads all waybills of the order `payload.id`. */
    fetchWaybillByOrder(payload: ListPayload): Promise<Waybills> {
      const { id, data } = payload
      const responsePromise = request<Waybill[]>(payload, {
        url: ApiEndpoints.PRD_TASK_DETAIL_QUERY_URL,
        prefix: 'waybill:',
        data: { ...data, limit: -1, filter: { ...data?.filter, taskID: id } },
        expects: 'rows',
      })
      return storeResponse(responsePromise, this.setWaybillsForOrder)
    },
  },
})

function requestStatistics(payload: ApiActionPayload): Promise<StatisticsRow[]> {
  return requestAll(payload, { url: ApiEndpoints.STATIS_URL, prefix: 'customer:' })
}
