import { PURCHASE_DEMAND_STATES, WAREHOUSE_RECEIPT_STATES } from '@/config/vocabulary/audits'
import {
  FILTER_PURCHASE_DEMAND_STATES,
  FILTER_WAREHOUSE_BACK_STATES,
  FILTER_WAREHOUSE_USE_STATES,
  type FilterOptions,
} from '@/config/vocabulary/filterOptions'
import type { RouteName } from '@/config/routeNames'
import type { BackReceipt, PurchaseDemand, UseReceipt } from '@/store/records/audit'
import { materialReturnReceipts, purchaseDemands, materialUseReceipts, type AuditRecords } from './auditRecords'

export type Decision = '审核不通过' | '审核通过' | '退回申请'

/**
 * Fields that have different names in each kind of record. Times are in milliseconds. On the details page, a time of 0
 * is shown as "–", and an undefined one has no line.
 */
interface AuditDetails {
  number: string
  /** Number of the receipt with which the returned material was issued. */
  useNum?: string
  time?: number
  person?: string
  auditor?: string
  auditTime?: number
  opinion?: string
}

/**
 * A kind of audited record. Its functions are declared as methods, because TypeScript would otherwise not accept a kind
 * such as `AuditKind<PurchaseDemand>` as an `AuditKind`.
 */
export interface AuditKind<T extends object = Application> {
  listRoute: 'purchaseauditlist' | 'warehouseusereceiptslist' | 'warehousebackreceiptslist'
  infoRoute: 'purchaseauditinfo' | 'warehouseusereceiptinfo' | 'warehousebackreceiptinfo'
  /** First part of the document's name on the screens. */
  name: string
  /** First part of the titles of the applicant's fields, such as "申请" in "申请人". */
  action: string
  /** Field of the query for the number that the user searches for. */
  numberField: 'requestNo' | 'useNum' | 'backNum'
  filter: FilterOptions
  states: Readonly<Record<string, { name: string; color?: string }>>
  /** For each state, the possible decisions with their codes. */
  decisions: Readonly<Record<string, Partial<Record<Decision, string | number>>>>
  /** Whether the auditor can enter an opinion and has to confirm the decision. */
  hasOpinion: boolean
  /** Titles of the fields of a material. */
  materialTitles: Readonly<Record<string, string>>
  /** The field with the requested quantity. */
  quantityField: 'quantity' | 'useNumber'
  records(): AuditRecords<T>
  getDetails(record: T): AuditDetails
}

export interface Application {
  sid: string
  state: string
  departmentName?: string
  remark?: string
  materialList?: object[]
}

const purchaseDemand: AuditKind<PurchaseDemand> = {
  listRoute: 'purchaseauditlist',
  infoRoute: 'purchaseauditinfo',
  name: '采购',
  action: '申请',
  numberField: 'requestNo',
  filter: FILTER_PURCHASE_DEMAND_STATES,
  states: PURCHASE_DEMAND_STATES,
  decisions: {
    wmps_in_the_application: { 审核不通过: 'notPass', 审核通过: 'pass' },
    wmps_pass: { 退回申请: 'rollback' },
  },
  hasOpinion: false,
  materialTitles: {
    materialCode: '辅材代码',
    materialName: '辅材名称',
    quantity: '数量',
    stateName: '状态',
    remark: '采购原因',
  },
  quantityField: 'quantity',
  records: purchaseDemands,
  getDetails: (demand) => ({
    number: demand.requestNo,
    time: demand.requestTime,
    person: demand.applicationUserName,
    auditor: demand.reviewerUserName,
    auditTime: demand.reviewTime ?? 0,
  }),
}

/** Settings that both kinds of warehouse receipts share. */
const receiptSettings = {
  states: WAREHOUSE_RECEIPT_STATES,
  hasOpinion: true,
  materialTitles: {
    materialCode: '代码',
    materialName: '名称',
    materialSpecification: '规格',
    materialTypeName: '类型',
    useNumber: '数量',
  },
  quantityField: 'useNumber' as const,
}

const materialUse: AuditKind<UseReceipt> = {
  ...receiptSettings,
  listRoute: 'warehouseusereceiptslist',
  infoRoute: 'warehouseusereceiptinfo',
  name: '领用',
  action: '领用',
  numberField: 'useNum',
  filter: FILTER_WAREHOUSE_USE_STATES,
  decisions: {
    wuabs_stay_audit: { 审核不通过: 8, 审核通过: 7 },
    wuabs_stay_grant: { 退回申请: 11 },
  },
  records: materialUseReceipts,
  getDetails: ({ materialUseNum, useTime, usePeopleName, auditUserName, auditRemark }) => ({
    number: materialUseNum,
    time: useTime ?? 0,
    person: usePeopleName,
    auditor: auditUserName,
    opinion: auditRemark ?? '',
  }),
}

const materialReturn: AuditKind<BackReceipt> = {
  ...receiptSettings,
  listRoute: 'warehousebackreceiptslist',
  infoRoute: 'warehousebackreceiptinfo',
  name: '领退',
  action: '领退',
  numberField: 'backNum',
  filter: FILTER_WAREHOUSE_BACK_STATES,
  decisions: {
    wuabs_stay_audit: { 审核不通过: 10, 审核通过: 9 },
    wuabs_stay_back: { 退回申请: 12 },
  },
  records: materialReturnReceipts,
  getDetails: ({ useNum, backNum, backTime, backPeopleName, auditUserName, auditRemark }) => ({
    number: backNum,
    useNum,
    time: backTime,
    person: backPeopleName,
    auditor: auditUserName,
    opinion: auditRemark ?? '',
  }),
}

const kinds: readonly AuditKind[] = [purchaseDemand, materialUse, materialReturn]

/** Returns the kind of record for the route of its list or details. */
export function auditKind(route: RouteName | undefined): AuditKind {
  return kinds.find(({ listRoute, infoRoute }) => listRoute === route || infoRoute === route) ?? purchaseDemand
}
