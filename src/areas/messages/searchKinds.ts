import {
  FILTER_AUXILIARY_BILL_STATES,
  FILTER_ORDER_STATES_ALL,
  FILTER_PERIODS_AHEAD,
  FILTER_PERIODS_PAST,
  FILTER_PUMP_TASK_STATES,
  FILTER_WAYBILL_STATES,
  type FilterOptions,
} from '@/config/vocabulary/filterOptions'
import { useDriverauxiliaryStore } from '@/store/modules/driverauxiliary'
import { useMessageStore } from '@/store/modules/message'
import { useOrderStore } from '@/store/modules/order'
import { usePumpStore } from '@/store/modules/pump'
import { useWaybillStore } from '@/store/modules/waybill'
import type { SavedOption } from '@/store/searchData'
import { lastOf } from '@/util/values'

const ALL = '全部'

/** The options for one field of a search. */
interface SearchGroup {
  field: string
  title: string
  options: FilterOptions
  multiple?: boolean
  /** Whether tapping the selected option deselects it. */
  optional?: boolean
}

/** Names of the selected options by field. "全部" is never combined with others. */
type SearchChoices = Record<string, string | string[]>

interface SavedSearch {
  keyword?: string
  filter?: Record<string, string | string[] | SavedOption[]>
}

interface SearchKind {
  title: string
  /** Where the keyword is searched; shown as the placeholder. */
  keywordLabel: string
  groups: readonly SearchGroup[]
  /**
   * Whether whole options are stored instead of only their codes or names, because the list's filters use the same
   * storage.
   */
  storesWholeOptions?: boolean
  storage: { read: () => SavedSearch; write: (search: SavedSearch) => void }
}

const kinds: Record<string, SearchKind> = {
  message: {
    title: '消息筛选',
    keywordLabel: '信息',
    groups: [
      {
        field: 'msgType',
        title: '消息类型',
        options: [ALL, '订单', '货单', '辅助单', '任务单', '车辆'].map((name) => ({ name, value: name })),
        optional: true,
      },
      daysAhead('计划时间'),
    ],
    storage: createSearchStorage(
      () => useMessageStore().getMessageSearchData,
      (search) => useMessageStore().setMessageSearchData(search),
    ),
  },
  order: {
    title: '订单筛选',
    keywordLabel: '订单编号/工程名称',
    groups: [
      states('订单状态', [{ name: ALL, value: 'all' }, ...FILTER_ORDER_STATES_ALL]),
      {
        field: 'pourWay',
        title: '浇筑方式',
        options: [
          { name: ALL, value: 'all' },
          { name: '泵送', value: 'ptpw_pumping' },
          { name: '塔吊', value: 'ptpw_tower_crane' },
          { name: '自卸', value: 'ptpw_self_dump' },
          { name: '其他', value: 'ptpw_other' },
        ],
        multiple: true,
      },
      daysAhead('预约时间'),
    ],
    storage: createSearchStorage(
      () => useOrderStore().getOrderSearchData,
      (searches) => useOrderStore().setOrderSearchData(searches),
    ),
  },
  waybill: {
    title: '货单筛选',
    keywordLabel: '货单编号/工程名称',
    groups: [states('货单状态', FILTER_WAYBILL_STATES), daysPast('sendTime', '发货时间')],
    storage: createSearchStorage(
      () => useWaybillStore().getWaybillSearchData,
      (searches) => useWaybillStore().setWaybillSearchData(searches),
    ),
  },
  driverauxiliary: {
    title: '辅助单筛选',
    keywordLabel: '辅助单编号',
    groups: [states('辅助单状态', FILTER_AUXILIARY_BILL_STATES), daysPast('createTime', '创建时间')],
    storesWholeOptions: true,
    storage: createSearchStorage(
      () => useDriverauxiliaryStore().getDriverAuxiliarySearchData,
      (search) => useDriverauxiliaryStore().setDriverAuxiliarySearchData(search),
    ),
  },
  pumptask: {
    title: '泵送任务单筛选',
    keywordLabel: '泵送任务单编号',
    groups: [states('泵送任务单状态', FILTER_PUMP_TASK_STATES), daysPast('createTime', '创建时间')],
    storesWholeOptions: true,
    storage: createSearchStorage(
      () => usePumpStore().getPumpTaskSearchData,
      (search) => usePumpStore().setPumpTaskSearchData(search),
    ),
  },
}

export function searchKind(name: string): SearchKind {
  return kinds[name] ?? (kinds.waybill as SearchKind)
}

/** Returns the selected options of a saved search, or "全部" for every field without one. */
export function choicesOf({ groups }: SearchKind, { filter = {} }: SavedSearch = {}): SearchChoices {
  return Object.fromEntries(
    groups.map(({ field, options, multiple }) => {
      const saved = [filter[field] ?? []].flat()
      const names = saved.flatMap((choice) => {
        const option = options.find(({ name, value }) =>
          typeof choice === 'string' ? choice === value || choice === name : choice.name === name,
        )
        return option?.name ?? []
      })
      return [field, multiple ? normalizeChoice(names) : normalizeChoice(names[0] ?? '')]
    }),
  )
}

/**
 * Makes "全部" exclusive: selecting it replaces all other options, and selecting another option replaces it. If nothing
 * is selected, returns "全部".
 */
export function normalizeChoice<C extends string | string[]>(choice: C): C | string | string[] {
  if (typeof choice === 'string') return choice || ALL
  return lastOf(choice) === ALL || !choice.length ? [ALL] : choice.filter((name) => name !== ALL)
}

export function saveSearch(
  { groups, storesWholeOptions, storage }: SearchKind,
  keyword: string,
  choices: SearchChoices,
): void {
  const filter = groups.map(({ field, options, multiple }) => {
    const names = [choices[field] ?? []].flat()
    const chosen = names.flatMap((name) => options.find((option) => option.name === name && name !== ALL) ?? [])
    if (storesWholeOptions) return [field, chosen.map(({ name, value }) => ({ name, value }))]
    return [field, multiple ? chosen.map(({ value }) => value) : names[0]]
  })
  storage.write({ keyword, filter: Object.fromEntries(filter) })
}

function states(title: string, options: FilterOptions): SearchGroup {
  return { field: 'state', title, options, multiple: true }
}

function daysAhead(title: string): SearchGroup {
  return { field: 'arrangeTime', title, options: withoutCustomPeriod(FILTER_PERIODS_AHEAD), optional: true }
}

function daysPast(field: string, title: string): SearchGroup {
  return { field, title, options: withoutCustomPeriod(FILTER_PERIODS_PAST) }
}

function withoutCustomPeriod(options: FilterOptions): FilterOptions {
  return options.filter(({ value }) => typeof value === 'string')
}

/** Reads and writes a search without changing other data that is stored with it. */
function createSearchStorage<T extends object>(get: () => T, set: (stored: T) => void): SearchKind['storage'] {
  return {
    read: get,
    write(search) {
      const stored: T & SavedSearch = get()
      set({ ...stored, ...search, filter: { ...stored.filter, ...search.filter } })
    },
  }
}
