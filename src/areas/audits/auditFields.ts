import { timeText } from '@/util/dateUtil'
import type { Application, AuditKind } from './auditKinds'

export function fieldTitles({ action }: AuditKind) {
  return {
    useNum: '领用单号',
    number: `${action}单号`,
    time: `${action}时间`,
    department: `${action}部门`,
    remark: `${action}备注`,
    auditTime: '审核时间',
    auditor: '审核人',
    opinion: '审核备注',
    state: '状态',
  }
}

/** Returns the texts that are shown below the applicant. Undefined fields have no line. */
export function fieldTexts(kind: AuditKind, record: Application) {
  const { number, useNum, time, auditor, auditTime, opinion } = kind.getDetails(record)
  return {
    number,
    useNum,
    time: time == null ? undefined : timeText(time),
    department: record.departmentName ?? '',
    remark: record.remark ?? '',
    auditor: auditor ?? '',
    auditTime: auditTime == null ? undefined : timeText(auditTime),
    opinion,
    state: kind.states[record.state]?.name ?? '',
  }
}
