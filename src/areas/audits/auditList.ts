import { codesOf, type SearchAccess } from '@/common/list/listSearch'
import type { ListFilter } from '@/common/list/ListPage.vue'
import { FILTER_PERIODS_PAST } from '@/config/vocabulary/filterOptions'
import type { AuditQuery } from '@/store/actions/audits'
import { useLoginStore } from '@/store/modules/login'
import type { SearchFilterData } from '@/store/searchData'
import { convertFilterTimestampDate } from '@/util/filterSpans'
import type { AuditKind } from './auditKinds'
import type { AuditRecords } from './auditRecords'

type AuditFilter = 'stateList' | 'applicationTime'

export function auditFilters({ name, filter }: AuditKind): ListFilter<AuditFilter>[] {
  return [
    { field: 'stateList', title: '状态选择', heading: `选择${name}单状态`, options: filter },
    {
      field: 'applicationTime',
      title: '时间选择',
      heading: '选择申请时间',
      options: FILTER_PERIODS_PAST,
      single: true,
    },
  ]
}

/** Returns the query of the list. Without a selection it includes all states of the filter. Times are in seconds. */
export function auditQuery(kind: AuditKind, { keyword, filter }: SearchFilterData<AuditFilter>): AuditQuery {
  // The first option is "全部".
  const [, ...states] = kind.filter.map(({ value }) => String(value))
  const [startDate, endDate] = convertFilterTimestampDate(filter.applicationTime[0])
  return {
    [kind.numberField]: keyword,
    stateList: codesOf(filter.stateList, states),
    ...(startDate !== undefined && { startDate, endDate }),
  }
}

/** Returns the saved search. Each role group has its own. */
export function getAuditSearch({ searches, saveSearches }: AuditRecords<object>): SearchAccess<AuditFilter> {
  const group = useLoginStore().getUserRoleGroup?.name ?? 'senior'
  return {
    get() {
      const { keyword = '', stateList = [], applicationTime = [] } = searches()[group] ?? {}
      return { keyword, filter: { stateList, applicationTime } }
    },
    set: ({ keyword, filter }) => saveSearches({ ...searches(), [group]: { keyword, ...filter } }),
  }
}
