import { codesOf } from '@/common/list/listSearch'
import type { ListFilter } from '@/common/list/ListPage.vue'
import {
  FILTER_PERIODS_PAST,
  FILTER_REPAIR_ARRANGE_STATES,
  FILTER_REPAIR_CAUSES,
  FILTER_REPAIR_STATES,
} from '@/config/vocabulary/filterOptions'
import { REPAIR_STATE_COLORS, REPAIR_STATE_TITLES, type RepairListMode } from '@/config/vocabulary/repairs'
import type { RepairQuery, RepairSearch } from '@/store/modules/equipment'
import type { RepairTask } from '@/store/records/repair'
import { convertFilterDate } from '@/util/filterSpans'
import { repairModes } from './repairModes'

export function repairFilters(mode: RepairListMode): ListFilter<keyof RepairSearch['filter']>[] {
  const states = mode === 'repairschedule' ? FILTER_REPAIR_ARRANGE_STATES : FILTER_REPAIR_STATES
  return [
    { field: 'state', title: '维修状态', heading: '选择维修状态', options: states },
    { field: 'type', title: '故障类型', heading: '选择故障类型', options: FILTER_REPAIR_CAUSES },
    { field: 'createTime', title: '送修时间', heading: '选择送修时间', options: FILTER_PERIODS_PAST, single: true },
  ]
}

/** The server has one state for waiting repairs with and without assigned people. These marks tell them apart. */
const arrangeMarks: Readonly<Record<string, '1' | '2'>> = { edms_not_arranged: '1', edms_arranged: '2' }

export function repairQuery({ keyword, filter }: RepairSearch, mode: RepairListMode, userID = ''): RepairQuery {
  const { userField } = repairModes[mode]
  const states = codesOf(filter.state)
  const [isArrange, otherMark] = states.flatMap((state) => arrangeMarks[state] ?? [])
  const [startDate, endDate] = convertFilterDate(filter.createTime[0])
  return {
    deviceMaintainNo: keyword,
    stateList: states.map((state) => (state in arrangeMarks ? 'edms_waiting_maintain' : state)),
    // If both marks are selected, the list is not limited by them.
    ...(isArrange && !otherMark && { isArrange }),
    maintainTypeList: codesOf(filter.type),
    ...(startDate && { startDate, endDate }),
    ...(userField && { [userField]: userID }),
  }
}

/** Returns the displayed state. For the planner, it shows whether people are assigned to a waiting repair. */
export function repairState(
  { state, serviceUserName, auditUserName }: RepairTask,
  mode: RepairListMode,
): { name: string; color: string } {
  const isArranged = serviceUserName && auditUserName
  const shown =
    mode === 'repairschedule' && state === 'edms_waiting_maintain'
      ? (`edms_${isArranged ? 'arranged' : 'not_arranged'}` as const)
      : state
  return { name: REPAIR_STATE_TITLES[shown], color: REPAIR_STATE_COLORS[shown] }
}
