import { getChanges, getRowChanges } from '@/common/record/getChanges'
import type { Change } from '@/common/record/RecordChanges.vue'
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

/** Returns the values in the table of materials, with the unit of the quantity. */
export function materialTexts({ materialTitles, quantityField }: AuditKind, { materialList = [] }: Application) {
  return materialList.map((material: Partial<Record<string, unknown>>) => {
    const getText = (field: string) => String(material[field] ?? '')
    const texts = Object.keys(materialTitles).map((field) => [field, getText(field)] as const)
    const quantity = getText(quantityField) + getText('calUnitName')
    return { ...Object.fromEntries(texts), [quantityField]: quantity, sid: getText('sid') }
  })
}

/** Returns what has changed in an application and in its materials. */
export function auditChanges(kind: AuditKind, before: Application, now: Application): Change[] {
  const { materialTitles, quantityField } = kind
  return [
    ...getChanges(fieldTitles(kind), fieldTexts(kind, before), fieldTexts(kind, now)),
    // Only the quantity of added and removed materials is listed.
    ...getRowChanges(
      { [quantityField]: '数量', ...materialTitles },
      materialTexts(kind, before),
      materialTexts(kind, now),
      ({ materialName, materialSpecification = '' }) => `${materialName}${materialSpecification}`,
    ),
  ]
}
