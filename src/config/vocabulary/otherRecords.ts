export const AUXILIARY_BILL_STATE_NAMES = {
  pas_new: '新建',
  pas_executing: '工作中',
  pas_done: '已完成',
  pas_cancelled: '已取消',
} as const

export type AuxiliaryBillState = keyof typeof AUXILIARY_BILL_STATE_NAMES

export const MATERIAL_RECEIPT_STATE_NAMES = {
  mrs_signing: '待审核',
  mrs_not_pass: '审核未通过',
  mrs_transportation: '运输中',
  mrs_waiting: '等待中',
  mrs_unloading: '卸料中',
  mrs_back: '返程中',
  mrs_completed: '已完成',
} as const

export type MaterialReceiptState = keyof typeof MATERIAL_RECEIPT_STATE_NAMES

export const REPAIR_STATE_NAMES = {
  edms_waiting_maintain: '待维修',
  edms_maintaining: '维修中',
  edms_maintained: '待验收',
  edms_acceptance_pass: '已验收',
  edms_acceptance_not_pass: '验收不通过',
} as const

export type RepairState = keyof typeof REPAIR_STATE_NAMES

/** The repair schedule splits the waiting repairs: arranged ones have a repairer and an acceptor. */
export const REPAIR_ARRANGE_NAMES = {
  edms_not_arranged: '待安排',
  edms_arranged: '已安排',
} as const

export const REPAIR_CAUSE_NAMES = {
  edmmt_maintain: '维修质量',
  edmmt_operation: '操作原因',
  edmmt_parts: '配件质量',
  edmmt_plan: '计划保养',
  edmmt_wastage: '正常损耗',
  edmmt_other: '其他',
} as const

export type RepairCause = keyof typeof REPAIR_CAUSE_NAMES

/** The empty state means that nobody has reconciled the waybill yet. */
export const RECONCILIATION_STATE_NAMES = {
  ptdccs_normal: '已对账',
  ptdccs_abnormal: '对账异常',
  '': '未对账',
} as const

export type ReconciliationState = keyof typeof RECONCILIATION_STATE_NAMES

export type MixingPlantState = 'sms_standby' | 'sms_mixing' | 'sms_pause' | 'sms_maintaining'

/** States of the mix designs that an order is produced with. */
export const RECIPE_STATE_NAMES = { ptps_enabled: '已启用', ptps_disabled: '未启用' } as const
