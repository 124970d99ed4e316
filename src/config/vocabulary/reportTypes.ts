/** Titles of the reports that users can send, by the type of record that they are about. */
const reportTitles = {
  order: {
    report_apply_cancel: '取消订单',
    report_apply_pause: '暂停供应',
    report_apply_resume: '恢复供应',
    report_apply_increasespeed: '提高供应速度',
    report_apply_decreasespeed: '降低供应速度',
    report_phasedeliveramount: '阶段回报',
    confirm_order_change: '订单变更',
    report_remainamount: '余方回报',
    report_apply_modifyamount: '方量回报申请',
    report_apply_constructionunit_common: '施工端其他异常回报',
    report_apply_salesman_common: '业务员端其他异常回报',
  },
  waybill: {
    report_apply_prd_task_detail_transfermaterial: '请求转料',
    report_apply_prd_task_detail_transferdestination: '请求转场',
    report_apply_prd_task_detail_backtreat: '回厂处理',
    report_apply_prd_task_detail_constructionunittreat: '工地处理',
    report_apply_prd_task_detail_return: '剩退料回报',
    report_apply_prd_task_detail_common: '货单其他异常回报',
  },
  driver: {
    report_mixing_car_breakdown: '搅拌车故障回报',
    report_mixing_car_maintenance_completed: '搅拌车维修完成回报',
    report_apply_driver_common: '司机端其他异常回报',
  },
  driverauxiliarybill: {
    report_apply_driverauxiliarybill_cancel: '取消辅助单',
    report_apply_driverauxiliarybill_common: '辅助单其他异常回报',
  },
  pumptask: {
    report_apply_pumptask_cancel: '取消任务单',
    report_apply_pumptask_pause: '暂停供应',
    report_apply_pumptask_resume: '恢复供应',
    report_apply_pumptask_common: '泵送任务单其他异常回报',
  },
  pipetask: {
    report_apply_pipetask_cancel: '取消任务单',
    report_apply_pipetask_pause: '暂停供应',
    report_apply_pipetask_resume: '恢复供应',
    report_apply_pipetask_common: '接管任务单其他异常回报',
  },
} as const

export type ReportGroup = keyof typeof reportTitles
export type ReportTypeCode = { [G in ReportGroup]: keyof (typeof reportTitles)[G] }[ReportGroup]

export interface ReportType {
  readonly id: ReportGroup
  readonly type: ReportTypeCode
  readonly title: string
}

export const ReportTypes = Object.fromEntries(
  Object.entries(reportTitles).flatMap(([id, titles]) =>
    Object.entries(titles).map(([type, title]) => [type, { id, type, title }]),
  ),
) as Readonly<Record<ReportTypeCode, ReportType>>

const catchAll: Partial<Record<ReportGroup, ReportType>> = {
  order: ReportTypes.report_apply_constructionunit_common,
  waybill: ReportTypes.report_apply_prd_task_detail_common,
  driverauxiliarybill: ReportTypes.report_apply_driverauxiliarybill_common,
  pumptask: ReportTypes.report_apply_pumptask_common,
  pipetask: ReportTypes.report_apply_pipetask_common,
}

/**
 * Returns the report type with this title, or else the group's catch-all type, if it has one. `isSale` is true if a
 * salesman sends the report.
 */
export function findReportType(group: ReportGroup, title: string, isSale = false): ReportType | undefined {
  const exact = Object.values(ReportTypes).find((type) => type.id === group && type.title === title)
  if (exact) return exact
  return group === 'order' && isSale ? ReportTypes.report_apply_salesman_common : catchAll[group]
}
