import { codesOf, periodCondition } from '@/common/list/listSearch'
import type { ListFilter } from '@/common/list/ListPage.vue'
import {
  FILTER_PERIODS_PAST,
  FILTER_RECONCILIATION_STATES,
  FILTER_WAYBILL_STATES,
} from '@/config/vocabulary/filterOptions'
import { SENT_WAYBILL_STATES } from '@/config/vocabulary/waybills'
import type { WaybillSearches } from '@/store/modules/waybill'
import type { Metric, StatisticsRow } from '@/store/records/statistics'
import type { SearchFilterData } from '@/store/searchData'
import type { ListQuery } from '@/store/types'

/** Role groups with a list of waybills. Each has its own saved search. */
export type WaybillListRole = keyof WaybillSearches
type WaybillFilter = keyof WaybillSearches['customer']['filter']

/** Returns the query of the list. Customers get the waybills of their current project, if they have one. */
export function waybillQuery(
  { keyword, filter }: SearchFilterData<WaybillFilter>,
  contractID: string | undefined,
): ListQuery {
  const [checking] = filter.checking ?? []
  return {
    sort: '-createTime',
    ...(keyword && { keyword }),
    filter: {
      ...(contractID && { contractID }),
      state: codesOf(filter.state, SENT_WAYBILL_STATES),
      ...periodCondition('createTime', filter.createTime),
      ...(checking && { 'checking.ptdct_customer': checking.value }),
    },
  }
}

const filters: ListFilter<WaybillFilter>[] = [
  { field: 'state', title: '货单状态', heading: '选择货单状态', options: FILTER_WAYBILL_STATES },
  { field: 'createTime', title: '发货时间', heading: '选择发货时间', options: FILTER_PERIODS_PAST, single: true },
  {
    field: 'checking',
    title: '对账状态',
    heading: '选择对账状态',
    options: FILTER_RECONCILIATION_STATES,
    single: true,
  },
]

/** Only customers can filter by the state of their reconciliation. */
export function waybillFilters(role: WaybillListRole): ListFilter<WaybillFilter>[] {
  return filters.filter(({ field }) => field !== 'checking' || role === 'customer')
}

/** Returns the month's totals in one line: 0 for a month without waybills, and an empty text for a missing value. */
export function monthText(role: WaybillListRole, month: StatisticsRow | undefined): string {
  const total = (name: Metric, decimals: number) => (month ? month.values?.[name]?.toFixed(decimals) : 0) ?? ''
  const sent = `本月${role === 'pump' ? '泵' : '发'}${total('delivery-count', 0)}车${total('cubic-amount', 1)}方`
  return role === 'customer' ? `${sent}，签${total('valid-cubic-amount', 1)}方` : sent
}
