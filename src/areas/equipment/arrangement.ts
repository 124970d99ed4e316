import type { RepairTask } from '@/store/records/repair'
import { askUser } from '@/ui/alert'

/** Whether the repair has both a repairman and a person who accepts it. */
export function isArranged({ serviceUserName, auditUserName }: Partial<RepairTask>): boolean {
  return Boolean(serviceUserName && auditUserName)
}

/** Changing the request removes these people from the repair, so the user has to confirm it. */
export async function confirmRearranging(task: RepairTask): Promise<boolean> {
  return !isArranged(task) || askUser('提示', '送修单修改后需要重新安排承修人和验收人，是否确认修改？')
}
