import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { encodePathSegment } from '@/util/values'
import { appendRows, emptyList, setRows } from '../actions/lists'
import { request } from '../requests/request'
import { emptySearch, type SearchFilterData } from '../searchData'
import type { ApiActionPayload, ApiEnvelope } from '../types'
import type { SaleOrder, SaleOrderProduct } from '../records/saleOrder'

/** The trading platform has its own paging parameters. */
export interface SaleOrderQuery {
  offset?: number
  limit?: number
  source: 'supplier'
  /** JSON text of the conditions. */
  where?: string
}

type SaleOrders = ApiEnvelope<SaleOrder[]>
/** The platform leaves out `data` if it has found nothing. */
type PartialReply<T> = Partial<ApiEnvelope<T>>
type SaleOrderPayload = ApiActionPayload<SaleOrderQuery>

/** Sales orders of the trading platform. */
export const useSaleorderStore = defineStore('saleorder', {
  state: () => ({
    saleOrderList: emptyList<SaleOrder>(),
    nowSaleOrderID: '',
    saleOrderDetail: { data: null as SaleOrder | null },
    saleOrderProductList: { data: [] as SaleOrderProduct[] },
    saleOrderSearchData: emptySearch('status'),
  }),

  getters: {
    getSaleOrderList: (state) => state.saleOrderList.data,
    getSaleOrderListTotal: (state) => state.saleOrderList.total ?? undefined,
    getSaleOrderID: (state) => state.nowSaleOrderID,
    getSaleOrderDetail: (state) => state.saleOrderDetail.data ?? undefined,
    getSaleOrderProductList: (state) => state.saleOrderProductList.data,
    getSaleOrderSearchData: (state) => state.saleOrderSearchData,
  },

  actions: {
    setSaleOrderSearchData(search: SearchFilterData<'status'>): void {
      this.saleOrderSearchData = search
    },
    setSaleOrderID(id: string): void {
      this.nowSaleOrderID = id
    },

    /** If the response has no `data`, the list becomes empty, but keeps its previous total. */
    setSaleOrderList({ data, total }: PartialReply<SaleOrder[]>): void {
      if (data) setRows(this.saleOrderList, { data, total })
      else this.clearSaleOrderList()
    },
    appendSaleOrderList({ data, total }: PartialReply<SaleOrder[]>): void {
      if (data) appendRows(this.saleOrderList, { data, total })
    },
    clearSaleOrderList(): void {
      this.saleOrderList.data = []
    },
    async fetchSaleOrderListForRefresh(payload: SaleOrderPayload): Promise<SaleOrders> {
      const reply = await request<SaleOrder[]>(payload, { url: ApiEndpoints.DWN_ORDER_INFO, prefix: 'saleOrder:' })
      this.setSaleOrderList(reply)
      return reply
    },
    async fetchSaleOrderListForAppend(payload: SaleOrderPayload): Promise<SaleOrders> {
      const reply = await request<SaleOrder[]>(payload, { url: ApiEndpoints.DWN_ORDER_INFO, prefix: 'saleOrder:' })
      this.appendSaleOrderList(reply)
      return reply
    },

    setSaleOrderDetail({ data }: PartialReply<SaleOrder>): void {
      this.saleOrderDetail.data = data ?? null
    },
    async fetchSaleOrderByID(payload: SaleOrderPayload): Promise<void> {
      const reply = await request<SaleOrder>(payload, {
        url: `${ApiEndpoints.DWN_ORDER_INFO}/${encodePathSegment(payload.id)}`,
        prefix: 'saleOrderDetail:',
      })
      this.setSaleOrderDetail(reply)
    },
    setSaleOrderProductList({ data }: PartialReply<SaleOrderProduct[]>): void {
      this.saleOrderProductList.data = data ?? []
    },
    async fetchSaleOrderProductListByID(payload: SaleOrderPayload): Promise<void> {
      const reply = await request<SaleOrderProduct[]>(payload, {
        url: `${ApiEndpoints.DWN_ORDER_DTL}/${encodePathSegment(payload.id)}`,
        prefix: 'saleOrderProductList:',
      })
      this.setSaleOrderProductList(reply)
    },
  },
})
