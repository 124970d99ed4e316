import type { PurchaseDemandState, WarehouseReceiptState } from '@/config/vocabulary/audits'

/** What somebody has applied for and somebody else approves. Times are in milliseconds. */
interface Application<S> {
  sid: string
  state: S
  departmentName?: string
  remark?: string
}

export interface PurchaseDemand extends Application<PurchaseDemandState> {
  requestNo: string
  requestTime: number
  updateTime?: number
  applicationUserName?: string
  reviewTime?: number
  reviewerUserName?: string
  materialList?: DemandedMaterial[]
}

export interface DemandedMaterial {
  sid: string
  materialCode?: string
  materialName?: string
  calUnitName?: string
  quantity?: number
  stateName?: string
  remark?: string
}

interface WarehouseReceipt extends Application<WarehouseReceiptState> {
  auditUserName?: string
  auditTime?: number
  auditRemark?: string
  materialList?: StoredMaterial[]
}

/** For material that was taken from the warehouse. */
export interface UseReceipt extends WarehouseReceipt {
  materialUseNum: string
  useTime?: number
  usePeopleName?: string
}

/** For material that was brought back to it; `useNum` is the receipt it was taken with. */
export interface BackReceipt extends WarehouseReceipt {
  useNum?: string
  backNum: string
  backTime?: number
  backPeopleName?: string
}

interface StoredMaterial {
  sid: string
  materialCode?: string
  materialName?: string
  materialSpecification?: string
  materialTypeName: string
  calUnitName?: string
  useNumber?: number
}
