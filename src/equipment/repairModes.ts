import type { RepairListMode } from '@/config/vocabulary/repairs'
import type { RepairQuery } from '@/store/modules/equipment'
import { LocalStore } from '@/util/localStore'

interface RepairMode {
  title: string
  /** Whose repairs: the field of the query that names the user; those of all when absent. */
  mine?: keyof Pick<RepairQuery, 'maintainUserId' | 'serviceUserId' | 'auditUserId'>
  /** A new request can be made from here. */
  creates?: boolean
}

export const repairModes: Readonly<Record<RepairListMode, RepairMode>> = {
  repairmanage: { title: '维修管理', creates: true },
  repairapply: { title: '我的送修单', mine: 'maintainUserId', creates: true },
  repairservice: { title: '我的承修单', mine: 'serviceUserId' },
  repaircheck: { title: '我的验收单', mine: 'auditUserId' },
  repairschedule: { title: '承修派单' },
}

/** What the home was left for; the screens behind the list go by it, too. */
export function currentRepairMode(): RepairListMode {
  const kept = LocalStore.get('pageName') ?? ''
  return isRepairMode(kept) ? kept : 'repairapply'
}

function isRepairMode(name: string): name is RepairListMode {
  return Object.keys(repairModes).includes(name)
}
