import { computed, onScopeDispose, proxyRefs, ref, toRaw } from 'vue'
import { navigation } from '@/app/navigation'
import { useLoginStore } from '@/store/modules/login'
import type { SavedOption, SearchFilterData } from '@/store/searchData'
import { hasNoServiceResponse } from '@/store/requests/requestError'
import { onActionsFinished, getChangeSignal } from '@/store/requests/inFlight'
import { Abandoned } from '@/store/requests/context'
import type { ApiActionPayload } from '@/store/types'
import { blockTaps } from '@/ui/blockTaps'
import { takeScrollPosition } from '@/util/scrollPosition'
import { isSame } from '@/util/values'
import { LoadState } from '../page/loadState'
import { onNewDay } from '../page/onNewDay'
import { MINUTE, useTimedRefresh } from '../page/useTimedRefresh'
import { createLocalSearch, type SearchAccess } from './listSearch'

export interface PagedSource<T extends object, Q extends object, F extends string> {
  /** Store actions: `refresh` replaces the rows with a first page, `append` adds the next one. */
  refresh: (payload: ApiActionPayload<Q>) => Promise<unknown>
  append: (payload: ApiActionPayload<Q>) => Promise<unknown>
  /** The rows that these actions store. */
  rows: () => readonly T[]
  /** How many rows match; without it, any full page may be followed by another. */
  total?: () => number | null | undefined
  /** How many rows the server has sent, if not all of them are shown. */
  loaded?: () => number
  /** The query without the page. */
  query: (search: SearchFilterData<F>) => Q
  /** Where the search is kept; by default it ends with the screen. */
  search?: SearchAccess<F>
  /** How the server counts pages: by rows to skip, or by number from 0. */
  paging?: 'skip' | 'offset' | 'pageNum'
  pageSize?: number
  /**
   * When the user comes back from a row, he finds the rows as they were; then the same ones are loaded again, each time or
   * if he has changed anything since. By default, that is done only after a change in a filtered list.
   */
  onReturn?: 'refetch' | 'refetchAfterDeed'
  /** Must end before the first request. */
  prepare?: () => Promise<unknown>
}

export interface PagedList<T extends object, F extends string> {
  readonly rows: readonly T[]
  readonly state: LoadState
  readonly hasMore: boolean
  /** Rows that the server has sent, shown or not. */
  readonly loaded: number
  /** The rows still belong to an earlier search. */
  readonly outdated: boolean
  readonly search: SearchFilterData<F>
  /** Counts the refreshes that took the list back to its top. */
  readonly refreshes: number
  /** Scroll position at which the list was left, if the same rows are shown again. */
  readonly savedScrollTop: number | undefined
  /** Loads the first page; returns whether it brought rows. */
  refresh: () => Promise<boolean>
  /** Loads the same rows again, or the first `count` of them, with what has come since, and leaves the user where he is. */
  reloadRows: (count?: number) => Promise<void>
  /** Called when the end is in sight: loads the next page, or those in view if their last refresh failed. */
  loadMore: () => void
  setKeyword: (keyword: string) => void
  setFilter: (field: F, choice: SavedOption[]) => void
}

const SEARCH_DEBOUNCE_MS = 300

/**
 * The list and query that a row was loaded for, because other screens use the same rows in the store, and whether the user
 * has changed anything since.
 */
const loadedFor = new WeakMap<object, { list: string; changed: AbortSignal }>()

/**
 * A list that loads page by page. The newest refresh wins, only one page loads at a time, and after the user has left
 * the screen nothing arrives any more.
 */
export function usePagedList<T extends object, Q extends object, F extends string = never>(
  source: PagedSource<T, Q, F>,
): PagedList<T, F> {
  const { paging = 'skip', pageSize = 10, search = createLocalSearch<F>() } = source
  const route = navigation.currentRoute()
  const leftAt = takeScrollPosition()
  let query = source.query(search.get())
  const returns = leftAt !== undefined && ownsRows()

  const state = ref<LoadState>(returns ? LoadState.finished : LoadState.loading)
  const refreshes = ref(0)
  const shown = ref(returns)
  const rows = computed(() => (shown.value ? source.rows() : []))
  const outdated = ref(false)
  /** The last page brought no more rows. */
  const ended = ref(false)

  /** False from the start of a refresh until it succeeds: no page may be added to the old rows. */
  let current = returns
  let underway: AbortController | undefined
  let typing: ReturnType<typeof setTimeout> | undefined
  let left = false
  /** The last answer was lost. */
  let isLost = false

  onScopeDispose(() => {
    left = true
    giveUp()
  })
  if (!returns) void Promise.resolve(source.prepare?.()).then(begin, begin)
  else if (source.onReturn === 'refetch' || ((source.onReturn || isFiltered()) && mayHaveShrunk())) void loadSameRows()
  onActionsFinished(loadSameRows)
  useTimedRefresh(loadMore, MINUTE, () => isLost)
  // A filter such as "今天" then asks for other rows.
  onNewDay(() => isSame(source.query(search.get()), query) || loadSameRows())

  /** What was prepared may have made the screen refresh the list already. */
  function begin(): void {
    if (!underway) void refresh()
  }

  async function refresh(): Promise<boolean> {
    if (!(await loadFirst(pageSize))) return false
    refreshes.value += 1
    return rows.value.length > 0
  }

  async function loadSameRows(count = source.rows().length): Promise<void> {
    const total = source.total ?? loaded
    const before = total()
    const isLoaded = await loadFirst(Math.ceil(count / pageSize || 1) * pageSize)
    // The user may just be tapping a row that now stands elsewhere.
    if (isLoaded && total() !== before) blockTaps()
  }

  function loadFirst(size: number): Promise<boolean> {
    current = false
    query = source.query(search.get())
    outdated.value = !ownsRows()
    return load('refresh', pageAfter(0, size))
  }

  async function loadMore(): Promise<void> {
    if (underway || typing) return
    if (current && !mayHaveShrunk()) await load('append', pageAfter(loaded(), pageSize))
    // Rows of another search, or the first ones, begin at the top.
    else await (outdated.value || !shown.value ? refresh() : loadSameRows())
  }

  /** Returns whether its own reply has arrived; a newer request cancels it. */
  async function load(action: 'refresh' | 'append', page: object): Promise<boolean> {
    if (left) return false
    giveUp()
    isLost = false
    state.value = LoadState.loading
    const { signal } = (underway = new AbortController())
    const data = { ...query, ...page }
    const before = loaded()
    let failed = false
    try {
      await source[action]({ id: useLoginStore().getUserId, data, signal })
      if (!signal.aborted) markRows()
    } catch (error) {
      if (error instanceof Abandoned) return false
      failed = true
      isLost = hasNoServiceResponse(error)
    }
    if (signal.aborted) return false
    underway = undefined
    state.value = failed ? LoadState.failed : LoadState.finished
    if (failed) return false
    shown.value = current = true
    outdated.value = false
    ended.value = action === 'append' && loaded() === before
    return true
  }

  function giveUp(): void {
    clearTimeout(typing)
    underway?.abort()
    underway = typing = undefined
  }

  /** Counts whole pages, because rows that the server has lost are not among those loaded. */
  function pageAfter(count: number, size: number): object {
    const pages = Math.ceil(count / pageSize)
    return paging === 'pageNum' ? { pageNum: pages, pageSize: size } : { [paging]: pages * pageSize, limit: size }
  }

  function setKeyword(keyword: string): void {
    const typed = keyword !== search.get().keyword
    search.set({ ...search.get(), keyword })
    if (!typed) return void refresh()
    giveUp()
    current = false
    outdated.value = true
    state.value = LoadState.loading
    typing = setTimeout(refresh, SEARCH_DEBOUNCE_MS)
  }

  function setFilter(field: F, choice: SavedOption[]): void {
    const { keyword, filter } = search.get()
    search.set({ keyword, filter: { ...filter, [field]: choice } })
    void refresh()
  }

  function loaded(): number {
    return shown.value && source.loaded ? source.loaded() : rows.value.length
  }

  function ownsRows(): boolean {
    const [held, mark] = [source.rows(), ownMark()]
    return held.length > 0 && held.every((row) => loadedFor.get(toRaw(row))?.list === mark)
  }
  /** What the user has dealt with since may have left the list. The next page would then skip as many rows. */
  function mayHaveShrunk(): boolean {
    return source.rows().some((row) => loadedFor.get(toRaw(row))?.changed.aborted)
  }
  function isFiltered(): boolean {
    return Object.values<readonly SavedOption[]>(search.get().filter).some(({ length }) => length > 0)
  }
  function markRows(): void {
    const [list, changed] = [ownMark(), getChangeSignal()]
    for (const row of source.rows()) loadedFor.set(toRaw(row), { list, changed })
  }
  function ownMark(): string {
    return `${route} ${JSON.stringify(query)}`
  }

  return proxyRefs({
    rows,
    state,
    hasMore: computed(() => {
      if (ended.value) return false
      return source.total ? loaded() < (source.total() ?? 0) : loaded() > 0 && loaded() % pageSize === 0
    }),
    loaded: computed(loaded),
    outdated,
    search: computed(search.get),
    refreshes,
    savedScrollTop: returns ? leftAt : undefined,
    refresh,
    reloadRows: loadSameRows,
    loadMore,
    setKeyword,
    setFilter,
  })
}
