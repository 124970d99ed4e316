import { funcGetPourTypeDispName } from '@/common/orders/pourWays'
import type { OrderScheduleSearch } from '@/store/modules/order'

/** The board's search, in the form that the filter page edits. */
export interface BoardFilter {
  keyword: string
  /** Codes of order states, and `HAS_WAYBILLS`; empty for all. */
  state: string[]
  /** Codes of pouring methods; empty for all. */
  pourWay: string[]
  /** Title of a sort order; empty for newest first. */
  sort: string
}

export const HAS_WAYBILLS = 'hasWaybill'

export const stateOptions = [
  { name: '供应中', value: 'pts_opening' },
  { name: '暂停中', value: 'pts_suspending' },
  { name: '有货单', value: HAS_WAYBILLS },
]

type SortFlag = 'pumpFirst_sort' | 'residualCA_sort' | 'waybillsCount_sort'

/**
 * Sort options, by title. The server sorts by the field in `sort`. For an option with a `flag`, the board sorts the
 * orders itself.
 */
const sortOptions: Readonly<Record<string, { sort: string } | { flag: SortFlag }>> = {
  泵送优先: { flag: 'pumpFirst_sort' },
  订单号: { sort: '-taskNo' },
  计划方量: { sort: '-scheduledCa' },
  累计报方: { sort: '-reportCa' },
  待发方量: { flag: 'residualCA_sort' },
  运距: { sort: '-distance' },
  车辆数: { flag: 'waybillsCount_sort' },
}

export const sortTitles = Object.keys(sortOptions)

export const noFilter = (): BoardFilter => ({ keyword: '', state: [], pourWay: [], sort: '' })

export function filterOf(search: OrderScheduleSearch): BoardFilter {
  const isSelected = ([, sortOption]: [string, (typeof sortOptions)[string]]) =>
    'flag' in sortOption ? search[sortOption.flag] : sortOption.sort === search.sort
  return {
    keyword: search.keyword,
    state: [...search.filter.state, ...(search.showHasWaybill ? [HAS_WAYBILLS] : [])],
    pourWay: [...search.filter.pourWay],
    sort: Object.entries(sortOptions).find(isSelected)?.[0] ?? '',
  }
}

/** Describes the active filters, so that the user knows why orders are missing. */
export function describeFilters(search: OrderScheduleSearch): string {
  const { keyword, state, pourWay } = filterOf(search)
  const stateNames = stateOptions.filter(({ value }) => state.includes(value)).map(({ name }) => name)
  return [keyword, ...stateNames, ...pourWay.map(funcGetPourTypeDispName)].filter(Boolean).join(', ')
}

export function searchOf({ keyword, state, pourWay, sort }: BoardFilter): OrderScheduleSearch {
  const sortOption = { sort: '', flag: '', ...sortOptions[sort] }
  return {
    keyword,
    filter: { state: state.filter((code) => code !== HAS_WAYBILLS), pourWay },
    showHasWaybill: state.includes(HAS_WAYBILLS),
    sort: sortOption.sort,
    pumpFirst_sort: sortOption.flag === 'pumpFirst_sort',
    residualCA_sort: sortOption.flag === 'residualCA_sort',
    waybillsCount_sort: sortOption.flag === 'waybillsCount_sort',
  }
}
