import { codesOf, creationTimeFilter, periodCondition } from '@/common/list/listSearch'
import type { ListFilter } from '@/common/list/ListPage.vue'
import {
  FILTER_PIPE_TASK_STATES,
  FILTER_PIPE_TASK_TYPES,
  FILTER_PUMP_TASK_STATES,
} from '@/config/vocabulary/filterOptions'
import { PUMP_TASK_STATE_COLORS, type PumpTaskState } from '@/config/vocabulary/pumpTasks'
import type { Metric, StatisticsRow } from '@/store/records/statistics'
import type { SavedOption } from '@/store/searchData'
import type { ListQuery } from '@/store/types'

/** Only pipe tasks have a type. */
interface TaskSearch {
  keyword: string
  filter: Record<'state' | 'createTime', SavedOption[]> & { type?: SavedOption[] }
}

/** Returns the query for the list of a crew's own tasks. */
export function taskQuery({ keyword, filter }: TaskSearch): ListQuery {
  const [state, type] = [codesOf(filter.state), codesOf(filter.type)]
  return {
    sort: '-createTime',
    ...(keyword && { keyword }),
    filter: {
      ...(state.length && { state }),
      ...(type.length && { type }),
      ...periodCondition('createTime', filter.createTime),
    },
  }
}

export const PUMP_TASK_FILTERS: ListFilter<'state' | 'createTime'>[] = [
  { field: 'state', title: '泵送单状态', heading: '选择泵送单状态', options: FILTER_PUMP_TASK_STATES },
  creationTimeFilter,
]
export const PIPE_TASK_FILTERS: ListFilter<'state' | 'type' | 'createTime'>[] = [
  { field: 'state', title: '接管状态', heading: '选择接管状态', options: FILTER_PIPE_TASK_STATES },
  { field: 'type', title: '接管类型', heading: '选择接管类型', options: FILTER_PIPE_TASK_TYPES, single: true },
  creationTimeFilter,
]

/** Names of the states on the cards. The filters and the detail pages have other names for some of them. */
const labels: Readonly<Record<PumpTaskState, string>> = {
  ppts_new: '新任务',
  ppts_executing: '工作中',
  ppts_done: '已完成',
  ppts_cancelled: '已取消',
}

export function taskState(state: PumpTaskState): { name: string; color?: string } {
  return { name: labels[state] ?? '有异常', color: PUMP_TASK_STATE_COLORS[state] }
}

export function monthText([month]: readonly StatisticsRow[], metric: Metric): string {
  return `本月完成${month?.values?.[metric] ?? 0}单`
}
