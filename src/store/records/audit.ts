import type { PurchaseDemandState, WarehouseReceiptState } from '@/config/vocabulary/audits'

/** An application that another user has to approve. Times are in milliseconds. */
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

/** Receipt for material that was taken from the warehouse. */
export interface UseReceipt extends WarehouseReceipt {
  materialUseNum: string
  useTime?: number
  usePeopleName?: string
}

/** Receipt for returned material. `useNum` is the number of the receipt with which it was taken. */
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
