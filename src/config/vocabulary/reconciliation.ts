/** An empty state means that the waybill hasn't been reconciled yet. */
export const RECONCILIATION_STATE_NAMES = {
  ptdccs_normal: '已对账',
  ptdccs_abnormal: '对账异常',
  '': '未对账',
} as const

export type ReconciliationState = keyof typeof RECONCILIATION_STATE_NAMES
