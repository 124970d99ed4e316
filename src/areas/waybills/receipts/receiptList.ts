import { codesOf, creationTimeFilter, type SearchAccess } from '@/common/list/listSearch'
import type { ListFilter } from '@/common/list/ListPage.vue'
import { FILTER_MATERIAL_RECEIPT_STATES } from '@/config/vocabulary/filterOptions'
import { useMaterialdriverStore } from '@/store/modules/materialdriver'
import type { MaterialReceiptState } from '@/store/records/materialReceipt'
import type { SearchFilterData } from '@/store/searchData'
import { DateUtil } from '@/util/dateUtil'
import { convertFilterTimestampDate } from '@/util/filterSpans'

type ReceiptFilter = 'state' | 'createTime'

export const receiptFilters: ListFilter<ReceiptFilter>[] = [
  { field: 'state', title: '原料小票状态', heading: '选择原料小票状态', options: FILTER_MATERIAL_RECEIPT_STATES },
  creationTimeFilter,
]

/** Returns access to the saved search. Adds an empty keyword, which lists expect but this search doesn't have. */
export function getReceiptSearch(): SearchAccess<ReceiptFilter> {
  const receipts = useMaterialdriverStore()
  return {
    get() {
      const { state, createTime } = receipts.getMaterialReceiptSearchData.filter
      return { keyword: '', filter: { state, createTime: createTime || [] } }
    },
    set: ({ filter }) => receipts.setMaterialReceiptSearchData({ filter }),
  }
}

/** Returns the query of the list, for all drivers if there is no phone number. This request takes times in seconds. */
export function receiptQuery({ filter }: SearchFilterData<ReceiptFilter>, driverMobile = '') {
  const [startTime, endTime] = convertFilterTimestampDate(filter.createTime[0])
  return {
    driverMobile,
    state: codesOf(filter.state) as MaterialReceiptState[],
    ...(startTime !== undefined && { startTime, endTime }),
  }
}

/** Returns the query from the first of the month to the end of today. This request takes times in milliseconds. */
export function monthQuery(driverMobile = '') {
  return {
    driverMobile,
    startTime: DateUtil.getThisMonthTimestamp() * 1000,
    endTime: (DateUtil.getTodayTimestamp() + 86_400) * 1000,
  }
}
