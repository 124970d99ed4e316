import { pick } from './tables'

export const PURCHASE_DEMAND_STATES = {
  wmps_sponsor: { name: '待发起', color: 'color_task_status_done' },
  wmps_in_the_application: { name: '申请中', color: 'color_task_status_new' },
  wmps_pass: { name: '审核通过', color: 'color_task_status_waiting' },
  wmps_not_pass: { name: '审核不通过', color: 'color_task_status_terminated' },
  wmps_in_the_purchase: { name: '采购中', color: 'color_task_status_arranged' },
} as const

export type PurchaseDemandState = keyof typeof PURCHASE_DEMAND_STATES
export const PURCHASE_DEMAND_STATE_NAMES = pick(PURCHASE_DEMAND_STATES, 'name')

/** States of receipts for material that is taken from the warehouse or returned to it. */
export const WAREHOUSE_RECEIPT_STATES = {
  wuabs_stay_audit: { name: '待审核', color: 'color_task_status_new' },
  wuabs_stay_grant: { name: '待发放', color: 'color_task_status_waiting' },
  wuabs_stay_back: { name: '待退回' },
  wuabs_audit_failed: { name: '审核未通过', color: 'color_task_status_terminated' },
  wuabs_back: { name: '已退回' },
  wuabs_grant: { name: '已发放' },
  wuabs_sponsor: { name: '待发起' },
} as const

export type WarehouseReceiptState = keyof typeof WAREHOUSE_RECEIPT_STATES
export const WAREHOUSE_RECEIPT_STATE_NAMES = pick(WAREHOUSE_RECEIPT_STATES, 'name')
