import type { AuditDecision, AuditQuery, AuditSearches, ReadOptions } from '@/store/actions/audits'
import { usePurchaseStore } from '@/store/modules/purchase'
import { useWarehouseStore } from '@/store/modules/warehouse'
import type { BackReceipt, PurchaseDemand, UseReceipt } from '@/store/records/audit'
import type { ApiActionPayload } from '@/store/types'

/** The store functions that the screens need, with the same names for every kind of record. */
export interface AuditRecords<T> {
  rows(): T[]
  total(): number | null
  searches(): AuditSearches
  saveSearches(searches: AuditSearches): void
  refresh(payload: ApiActionPayload<AuditQuery>): Promise<void>
  append(payload: ApiActionPayload<AuditQuery>): Promise<void>
  fetch(payload: ApiActionPayload<{ sid: string }>, options?: ReadOptions): Promise<T | undefined>
  decide(payload: ApiActionPayload<AuditDecision>): Promise<void>
}

export function purchaseDemands(): AuditRecords<PurchaseDemand> {
  const purchase = usePurchaseStore()
  return {
    rows: () => purchase.getAllPurchaseDemands,
    total: () => purchase.getPurchaseDemandsTotal,
    searches: () => purchase.getPurchaseDemandSearchData,
    saveSearches: purchase.setPurchaseDemandSearchData,
    refresh: purchase.fetchPurchaseDemandsForRefresh,
    append: purchase.fetchPurchaseDemandsForAppend,
    fetch: purchase.fetchPurchaseDemandInfo,
    decide: purchase.modifyPurchaseDemandState,
  }
}

export function materialUseReceipts(): AuditRecords<UseReceipt> {
  const warehouse = useWarehouseStore()
  return {
    rows: () => warehouse.getAllWarehouseUseReceipts,
    total: () => warehouse.getWarehouseUseReceiptsTotal,
    searches: () => warehouse.getWarehouseUseReceiptSearchData,
    saveSearches: warehouse.setWarehouseUseReceiptSearchData,
    refresh: warehouse.fetchWarehouseUseReceiptsForRefresh,
    append: warehouse.fetchWarehouseUseReceiptsForAppend,
    fetch: warehouse.fetchWarehouseUseReceiptInfo,
    decide: warehouse.modifyWarehouseUseReceiptState,
  }
}

export function materialReturnReceipts(): AuditRecords<BackReceipt> {
  const warehouse = useWarehouseStore()
  return {
    rows: () => warehouse.getAllWarehouseBackReceipts,
    total: () => warehouse.getWarehouseBackReceiptsTotal,
    searches: () => warehouse.getWarehouseBackReceiptSearchData,
    saveSearches: warehouse.setWarehouseBackReceiptSearchData,
    refresh: warehouse.fetchWarehouseBackReceiptsForRefresh,
    append: warehouse.fetchWarehouseBackReceiptsForAppend,
    fetch: warehouse.fetchWarehouseBackReceiptInfo,
    decide: warehouse.modifyWarehouseBackReceiptState,
  }
}
