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
import type { BackReceipt, UseReceipt } from '../records/audit'
import type { ApiActionPayload, ApiEnvelope, Value } from '../types'

type RecordPayload = ApiActionPayload<{ sid: string }>

/** Receipts for material that is taken from the warehouse or returned to it. */
export const useWarehouseStore = defineStore('warehouse', {
  state: () => ({
    warehouseUseReceipts: emptyList<UseReceipt>(),
    warehouseUseReceiptInfo: null as UseReceipt | null,
    warehouseUseReceiptSearchData: emptyAuditSearches(),
    warehouseBackReceipts: emptyList<BackReceipt>(),
    warehouseBackReceiptInfo: null as BackReceipt | null,
    warehouseBackReceiptSearchData: emptyAuditSearches(),
  }),

  getters: {
    getAllWarehouseUseReceipts: (state) => state.warehouseUseReceipts.data,
    getWarehouseUseReceiptsTotal: (state) => state.warehouseUseReceipts.total,
    getWarehouseUseReceiptInfo: (state) => state.warehouseUseReceiptInfo ?? undefined,
    getWarehouseUseReceiptSearchData: (state) => state.warehouseUseReceiptSearchData,

    getAllWarehouseBackReceipts: (state) => state.warehouseBackReceipts.data,
    getWarehouseBackReceiptsTotal: (state) => state.warehouseBackReceipts.total,
    getWarehouseBackReceiptInfo: (state) => state.warehouseBackReceiptInfo ?? undefined,
    getWarehouseBackReceiptSearchData: (state) => state.warehouseBackReceiptSearchData,
  },

  actions: {
    setWarehouseUseReceiptSearchData(searches: AuditSearches): void {
      this.warehouseUseReceiptSearchData = searches
    },
    setWarehouseUseReceipts({ value }: Value<ApiEnvelope<UseReceipt[]>>): void {
      setRows(this.warehouseUseReceipts, value)
    },
    /** Keeps the total of the first page. */
    appendWarehouseUseReceipts({ value }: Value<ApiEnvelope<UseReceipt[]>>): void {
      this.warehouseUseReceipts.data.push(...value.data)
    },
    async fetchWarehouseUseReceiptsForRefresh(payload: ApiActionPayload<AuditQuery>): Promise<void> {
      this.setWarehouseUseReceipts({
        value: await requestApplications(payload, ApiEndpoints.PQE_WARAHOURSE_QUEYR_MATERIAL_USE_LIST_URL),
      })
    },
    async fetchWarehouseUseReceiptsForAppend(payload: ApiActionPayload<AuditQuery>): Promise<void> {
      this.appendWarehouseUseReceipts({
        value: await requestApplications(payload, ApiEndpoints.PQE_WARAHOURSE_QUEYR_MATERIAL_USE_LIST_URL),
      })
    },
    /** Shows the record in detail, and updates its row in the list. */
    setWarehouseUseReceiptInfo({ value }: Value<UseReceipt>): void {
      this.warehouseUseReceiptInfo = value
      mergeRow(this.warehouseUseReceipts.data, value, 'sid')
    },
    async fetchWarehouseUseReceiptInfo(payload: RecordPayload, options?: ReadOptions): Promise<UseReceipt | undefined> {
      const url = ApiEndpoints.PQE_WARAHOURSE_QUEYR_MATERIAL_USE_DETAILS_URL
      const value = await requestApplication<UseReceipt>(payload, url, options)
      if (value) this.setWarehouseUseReceiptInfo({ value })
      return value
    },
    modifyWarehouseUseReceiptState(payload: ApiActionPayload<AuditDecision>): Promise<void> {
      const getShownRecords = () => [this.warehouseUseReceiptInfo, ...this.warehouseUseReceipts.data]
      return sendAuditDecision(payload, {
        url: ApiEndpoints.PQE_WARAHOURSE_QUEYR_MATERIAL_USE_STATE_MODIFY_URL,
        detailsUrl: ApiEndpoints.PQE_WARAHOURSE_QUEYR_MATERIAL_USE_DETAILS_URL,
        getShownRecords,
        show: this.setWarehouseUseReceiptInfo,
      })
    },

    setWarehouseBackReceiptSearchData(searches: AuditSearches): void {
      this.warehouseBackReceiptSearchData = searches
    },
    setWarehouseBackReceipts({ value }: Value<ApiEnvelope<BackReceipt[]>>): void {
      setRows(this.warehouseBackReceipts, value)
    },
    /** Keeps the total of the first page. */
    appendWarehouseBackReceipts({ value }: Value<ApiEnvelope<BackReceipt[]>>): void {
      this.warehouseBackReceipts.data.push(...value.data)
    },
    async fetchWarehouseBackReceiptsForRefresh(payload: ApiActionPayload<AuditQuery>): Promise<void> {
      this.setWarehouseBackReceipts({
        value: await requestApplications(payload, ApiEndpoints.PQE_WARAHOURSE_QUEYR_MATERIAL_BACK_LIST_URL),
      })
    },
    async fetchWarehouseBackReceiptsForAppend(payload: ApiActionPayload<AuditQuery>): Promise<void> {
      this.appendWarehouseBackReceipts({
        value: await requestApplications(payload, ApiEndpoints.PQE_WARAHOURSE_QUEYR_MATERIAL_BACK_LIST_URL),
      })
    },
    /** Shows the record in detail, and updates its row in the list. */
    setWarehouseBackReceiptInfo({ value }: Value<BackReceipt>): void {
      this.warehouseBackReceiptInfo = value
      mergeRow(this.warehouseBackReceipts.data, value, 'sid')
    },
    async fetchWarehouseBackReceiptInfo(
      payload: RecordPayload,
      options?: ReadOptions,
    ): Promise<BackReceipt | undefined> {
      const url = ApiEndpoints.PQE_WARAHOURSE_QUEYR_MATERIAL_BACK_DETAILS_URL
      const value = await requestApplication<BackReceipt>(payload, url, options)
      if (value) this.setWarehouseBackReceiptInfo({ value })
      return value
    },
    modifyWarehouseBackReceiptState(payload: ApiActionPayload<AuditDecision>): Promise<void> {
      const getShownRecords = () => [this.warehouseBackReceiptInfo, ...this.warehouseBackReceipts.data]
      return sendAuditDecision(payload, {
        url: ApiEndpoints.PQE_WARAHOURSE_QUEYR_MATERIAL_BACK_STATE_MODIFY_URL,
        detailsUrl: ApiEndpoints.PQE_WARAHOURSE_QUEYR_MATERIAL_BACK_DETAILS_URL,
        getShownRecords,
        show: this.setWarehouseBackReceiptInfo,
      })
    },
  },
})
