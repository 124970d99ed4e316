import type { RepairListMode } from '@/config/vocabulary/repairs'
import type { RepairQuery } from '@/store/modules/equipment'
import { LocalStore } from '@/util/localStore'

interface RepairMode {
  title: string
  /** The field of the query that limits the list to the user's own repairs; without it the list has all of them. */
  mine?: keyof Pick<RepairQuery, 'maintainUserId' | 'serviceUserId' | 'auditUserId'>
  /** Whether a new request can be made from this list. */
  creates?: boolean
}

export const repairModes: Readonly<Record<RepairListMode, RepairMode>> = {
  repairmanage: { title: '维修管理', creates: true },
  repairapply: { title: '我的送修单', mine: 'maintainUserId', creates: true },
  repairservice: { title: '我的承修单', mine: 'serviceUserId' },
  repaircheck: { title: '我的验收单', mine: 'auditUserId' },
  repairschedule: { title: '承修派单' },
}

/** The mode that the tile on the home page has stored. The list and the screens that it opens use it. */
export function currentRepairMode(): RepairListMode {
  const kept = LocalStore.get('pageName') ?? ''
  return isRepairMode(kept) ? kept : 'repairapply'
}

function isRepairMode(name: string): name is RepairListMode {
  return Object.keys(repairModes).includes(name)
}
