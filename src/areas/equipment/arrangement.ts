import type { RepairTask } from '@/store/records/repair'
import { askUser } from '@/ui/alert'

/** Whether the repair has both a repairman and a person who accepts it. */
export function isArranged({ serviceUserName, auditUserName }: Partial<RepairTask>): boolean {
  return Boolean(serviceUserName && auditUserName)
}

/** Asks for confirmation if both people are assigned to the repair, because changing the request removes them. */
export async function confirmReassignment(task: RepairTask): Promise<boolean> {
  return !isArranged(task) || askUser('提示', '送修单修改后需要重新安排承修人和验收人，是否确认修改？')
}
