import type { RepairTask } from '@/store/records/repair'
import { askUser } from '@/ui/alert'

/** Whether somebody has been sent to repair the device, and somebody else to accept the repair. */
export function isArranged({ serviceUserName, auditUserName }: Partial<RepairTask>): boolean {
  return Boolean(serviceUserName && auditUserName)
}

/** A change of the request sends these people home, so the user is asked first. */
export async function confirmRearranging(task: RepairTask): Promise<boolean> {
  return !isArranged(task) || askUser('提示', '送修单修改后需要重新安排承修人和验收人，是否确认修改？')
}
