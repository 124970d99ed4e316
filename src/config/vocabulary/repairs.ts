import { stepsOf, type FieldTitles } from './tables'

export const REPAIR_STATE_NAMES = {
  edms_waiting_maintain: '待维修',
  edms_maintaining: '维修中',
  edms_maintained: '待验收',
  edms_acceptance_pass: '已验收',
  edms_acceptance_not_pass: '验收不通过',
} as const

export type RepairState = keyof typeof REPAIR_STATE_NAMES

/** The repair schedule splits waiting repairs into two states. Arranged ones have a repairman and an inspector. */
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

/** Each list shows different repairs and offers different actions. */
export type RepairListMode = 'repairmanage' | 'repairapply' | 'repairservice' | 'repaircheck' | 'repairschedule'

type ArrangeState = keyof typeof REPAIR_ARRANGE_NAMES

export const REPAIR_STATE_TITLES: Readonly<Record<RepairState | ArrangeState, string>> = {
  ...REPAIR_STATE_NAMES,
  ...REPAIR_ARRANGE_NAMES,
}

export const REPAIR_STATE_COLORS: Readonly<Record<RepairState | ArrangeState, string>> = {
  edms_waiting_maintain: 'color_task_status_new',
  edms_not_arranged: 'color_task_status_new',
  edms_arranged: 'color_task_status_arranged',
  edms_maintaining: 'color_task_status_executing',
  edms_maintained: 'color_task_status_waiting',
  edms_acceptance_pass: 'color_task_status_done',
  edms_acceptance_not_pass: 'color_task_status_terminated',
}

const passed = ['待维修', '维修中', '维修结束', '验收通过']
const rejected = ['待维修', '维修中', '维修结束', '验收不通过']

export const REPAIR_STATE_STEPS = stepsOf<RepairState>({
  edms_waiting_maintain: { step: 1, title: passed },
  edms_maintaining: { step: 2, title: passed },
  edms_maintained: { step: 3, title: passed },
  edms_acceptance_pass: { step: 4, title: passed },
  edms_acceptance_not_pass: { step: 4, title: rejected },
})

/** The same for every state: fields without a value are not shown. */
export const REPAIR_FIELD_TITLES = {
  deviceMaintainNo: '送修单号',
  deviceNo: '设备编号',
  deviceName: '设备名称',
  maintainUserName: '送修人',
  createTime: '送修时间',
  maintainTypeName: '故障类别',
  maintainPart: '维修部位',
  remark: '送修故障自述',
  serviceUserName: '承修人',
  serviceRemark: '承修故障分析',
  maintainTime: '维修开始时间',
  serviceEndTime: '维修结束时间',
  repairTime: '维修有效时长',
  auditUserName: '验收人',
  auditRemark: '验收意见',
  fleetAuditUserName: '车队验收人',
  fleetAuditRemark: '车队验收意见',
} satisfies FieldTitles
