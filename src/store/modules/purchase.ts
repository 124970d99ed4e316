import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import {
  requestApplication,
  requestApplications,
  sendAuditDecision,
  emptyAuditSearches,
  type AuditDecision,
  type AuditQuery,
  type AuditSearches,
  type ReadOptions,
} from '../actions/audits'
import { emptyList, mergeRow, setRows } from '../actions/lists'
import type { PurchaseDemand } from '../records/audit'
import type { ApiActionPayload, ApiEnvelope, Value } from '../types'

type RecordPayload = ApiActionPayload<{ sid: string }>

/** Requests of the plant's departments to purchase material. */
export const usePurchaseStore = defineStore('purchase', {
  state: () => ({
    purchaseDemands: emptyList<PurchaseDemand>(),
    purchaseDemandInfo: null as PurchaseDemand | null,
    purchaseDemandSearchData: emptyAuditSearches(),
  }),

  getters: {
    getAllPurchaseDemands: (state) => state.purchaseDemands.data,
    getPurchaseDemandsTotal: (state) => state.purchaseDemands.total,
    getPurchaseDemandInfo: (state) => state.purchaseDemandInfo ?? undefined,
    getPurchaseDemandSearchData: (state) => state.purchaseDemandSearchData,
  },

  actions: {
    setPurchaseDemandSearchData(searches: AuditSearches): void {
      this.purchaseDemandSearchData = searches
    },
    setPurchaseDemands({ value }: Value<ApiEnvelope<PurchaseDemand[]>>): void {
      setRows(this.purchaseDemands, value)
    },
    /** Keeps the total of the first page. */
    appendPurchaseDemands({ value }: Value<ApiEnvelope<PurchaseDemand[]>>): void {
      this.purchaseDemands.data.push(...value.data)
    },
    async fetchPurchaseDemandsForRefresh(payload: ApiActionPayload<AuditQuery>): Promise<void> {
      this.setPurchaseDemands({ value: await requestApplications(payload, ApiEndpoints.PQE_PURCHASE_DEMAND_LIST_URL) })
    },
    async fetchPurchaseDemandsForAppend(payload: ApiActionPayload<AuditQuery>): Promise<void> {
      this.appendPurchaseDemands({
        value: await requestApplications(payload, ApiEndpoints.PQE_PURCHASE_DEMAND_LIST_URL),
      })
    },
    /** Shows the record in detail, and updates its row in the list. */
    setPurchaseDemandInfo({ value }: Value<PurchaseDemand>): void {
      this.purchaseDemandInfo = value
      mergeRow(this.purchaseDemands.data, value, 'sid')
    },
    async fetchPurchaseDemandInfo(payload: RecordPayload, options?: ReadOptions): Promise<PurchaseDemand | undefined> {
      const url = ApiEndpoints.PQE_PURCHASE_DEMAND_DETAILS_URL
      const value = await requestApplication<PurchaseDemand>(payload, url, options)
      if (value) this.setPurchaseDemandInfo({ value })
      return value
    },
    modifyPurchaseDemandState(payload: ApiActionPayload<AuditDecision>): Promise<void> {
      const getShownRecords = () => [this.purchaseDemandInfo, ...this.purchaseDemands.data]
      return sendAuditDecision(payload, {
        url: ApiEndpoints.PQE_PURCHASE_DEMAND_STATE_MODIFY_URL,
        detailsUrl: ApiEndpoints.PQE_PURCHASE_DEMAND_DETAILS_URL,
        getShownRecords,
        show: this.setPurchaseDemandInfo,
      })
    },
  },
})
