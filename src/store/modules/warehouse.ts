import { defineStore } from 'pinia'
import { emptyList, mergeRow, setRows } from '../lists'
import type { FilterOption } from '../searchData'
import type { ApiEnvelope, Value } from '../types'

/** A receipt for material taken from the warehouse, or brought back to it. */
export interface WarehouseReceipt {
  sid: string
  [field: string]: unknown
}

export interface ReceiptSearch {
  keyword: string
  stateList: FilterOption[]
  /** At most one. */
  applicationTime: FilterOption[]
}

/** The role groups that audit receipts: each keeps its own search. */
const AUDITING_GROUPS = [
  'senior',
  'scheduler',
  'fleet',
  'pump',
  'pipe',
  'material',
  'lab',
  'equipment',
  'finance',
  'purchase',
] as const

export type ReceiptSearches = Record<(typeof AUDITING_GROUPS)[number], ReceiptSearch>

function emptySearches(): ReceiptSearches {
  const searches = AUDITING_GROUPS.map((group) => [group, { keyword: '', stateList: [], applicationTime: [] }])
  return Object.fromEntries(searches)
}

/** Receipts of the warehouse: material use and material return. */
export const useWarehouseStore = defineStore('warehouse', {
  state: () => ({
    warehouseUseReceipts: emptyList<WarehouseReceipt>(),
    warehouseUseReceiptInfo: null as WarehouseReceipt | null,
    warehouseUseReceiptSearchData: emptySearches(),
    warehouseBackReceipts: emptyList<WarehouseReceipt>(),
    warehouseBackReceiptInfo: null as WarehouseReceipt | null,
    warehouseBackReceiptSearchData: emptySearches(),
  }),

  actions: {
    setWarehouseUseReceipts({ value }: Value<ApiEnvelope<WarehouseReceipt[]>>): void {
      setRows(this.warehouseUseReceipts, value)
    },
    appendWarehouseUseReceipts({ value }: Value<ApiEnvelope<WarehouseReceipt[]>>): void {
      this.warehouseUseReceipts.data.push(...value.data)
    },
    setWarehouseUseReceiptSearchData(searches: ReceiptSearches): void {
      this.warehouseUseReceiptSearchData = searches
    },
    setWarehouseUseReceiptInfo({ value }: Value<WarehouseReceipt>): void {
      this.warehouseUseReceiptInfo = value
      mergeRow(this.warehouseUseReceipts.data, value, 'sid')
    },

    setWarehouseBackReceipts({ value }: Value<ApiEnvelope<WarehouseReceipt[]>>): void {
      setRows(this.warehouseBackReceipts, value)
    },
    appendWarehouseBackReceipts({ value }: Value<ApiEnvelope<WarehouseReceipt[]>>): void {
      this.warehouseBackReceipts.data.push(...value.data)
    },
    setWarehouseBackReceiptSearchData(searches: ReceiptSearches): void {
      this.warehouseBackReceiptSearchData = searches
    },
    setWarehouseBackReceiptInfo({ value }: Value<WarehouseReceipt>): void {
      this.warehouseBackReceiptInfo = value
      mergeRow(this.warehouseBackReceipts.data, value, 'sid')
    },
  },
})
