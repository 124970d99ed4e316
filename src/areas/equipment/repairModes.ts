import type { RepairListMode } from '@/config/vocabulary/repairs'
import type { RepairQuery } from '@/store/modules/equipment'
import { LocalStore } from '@/util/localStore'

interface RepairMode {
  title: string
  /** The field of the query that limits the list to the user's own repairs. Without it, the list has all repairs. */
  userField?: keyof Pick<RepairQuery, 'maintainUserId' | 'serviceUserId' | 'auditUserId'>
  /** Whether users can request a repair from this list. */
  hasCreateButton?: boolean
}

export const repairModes: Readonly<Record<RepairListMode, RepairMode>> = {
  repairmanage: { title: '维修管理', hasCreateButton: true },
  repairapply: { title: '我的送修单', userField: 'maintainUserId', hasCreateButton: true },
  repairservice: { title: '我的承修单', userField: 'serviceUserId' },
  repaircheck: { title: '我的验收单', userField: 'auditUserId' },
  repairschedule: { title: '承修派单' },
}

/** Returns the mode of the repair list that the user has opened. The tile on the home page stores it as `pageName`. */
export function currentRepairMode(): RepairListMode {
  const stored = LocalStore.get('pageName') ?? ''
  return isRepairMode(stored) ? stored : 'repairapply'
}

function isRepairMode(name: string): name is RepairListMode {
  return Object.keys(repairModes).includes(name)
}
