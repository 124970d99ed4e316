import { computed, onScopeDispose, proxyRefs, ref, toRaw, watch } from 'vue'
import { navigation } from '@/app/navigation'
import { useLoginStore } from '@/store/modules/login'
import { emptySearch, type SavedOption, type SearchFilterData } from '@/store/searchData'
import { hasNoServiceResponse } from '@/store/requests/requestError'
import { countUnconfirmedChanges, getChangeSignal, onActionsFinished } from '@/store/requests/inFlight'
import { Abandoned } from '@/store/requests/context'
import type { ApiActionPayload } from '@/store/types'
import { blockTaps } from '@/ui/blockTaps'
import { takeScrollPosition } from '@/util/scrollPosition'
import { isSame } from '@/util/values'
import { LoadState } from '../page/loadState'
import { onNewDay } from '../page/onNewDay'
import { reloadAfterBreak } from '../page/reloadAfterBreak'
import { MINUTE_MS, useTimedRefresh } from '../page/useTimedRefresh'
import { createLocalSearch, type SearchAccess } from './listSearch'

export interface PagedSource<T extends object, Q extends object, F extends string> {
  /** Store actions: `refresh` replaces the rows with a first page, `append` adds the next one. */
  refresh: (payload: ApiActionPayload<Q>) => Promise<unknown>
  append: (payload: ApiActionPayload<Q>) => Promise<unknown>
  /** The rows that these actions store. */
  rows: () => readonly T[]
  /**
   * Returns the id of a row. With it, the rows that the user is reading stay in place when a reload adds others above
   * them, and an open video or a running action stays with its row.
   */
  keyOf?: (row: T) => string
  /** How many rows match the query. Without it, the list expects another page after each full one. */
  total?: () => number | null | undefined
  /** How many rows the server has sent, if not all of them are shown. */
  loaded?: () => number
  /** The query without the page. */
  query: (search: SearchFilterData<F>) => Q
  /** Where the keyword and the filters are stored. By default, they are cleared when the user leaves the screen. */
  search?: SearchAccess<F>
  /** How the server counts pages: by rows to skip, or by number from 0. */
  paging?: 'skip' | 'offset' | 'pageNum'
  pageSize?: number
  /**
   * When the user comes back from a record, the list first shows the same rows as before. With this option, it then
   * reloads them: always, or only if the user has changed anything since. By default, only a filtered list reloads
   * after a change, unless the change got no response.
   */
  onReturn?: 'refetch' | 'refetchAfterAction'
  /** Runs before the first request, which waits for it. Not called if the user comes back to the same rows. */
  prepare?: () => Promise<unknown>
}

export interface PagedList<T extends object, F extends string> {
  readonly rows: readonly T[]
  readonly keyOf?: (row: T) => string
  readonly state: LoadState
  readonly hasMore: boolean
  /** Number of rows that the server has sent, including hidden ones. */
  readonly loadedCount: number
  /** Whether the rows still belong to an earlier search. */
  readonly outdated: boolean
  readonly search: SearchFilterData<F>
  /** Number of refreshes so far, except those that keep the scroll position. The list scrolls to its top after each. */
  readonly refreshes: number
  /** The previous scroll position, if the user has come back and sees the same rows again. */
  readonly savedScrollTop: number | undefined
  /** Loads the first page. Returns whether it has rows. */
  refresh: () => Promise<boolean>
  /** Reloads the same number of rows, or the first `count` rows, and keeps the scroll position. */
  reloadRows: (count?: number) => Promise<void>
  /**
   * Loads the next page, or reloads the current rows if their last refresh failed or the user has changed anything
   * since. Called near the end of the list.
   */
  loadMore: () => void
  setKeyword: (keyword: string) => void
  setFilter: (field: F, choice: SavedOption[]) => void
  /** Clears all filters, but keeps the keyword. */
  clearFilters: () => void
}

const SEARCH_DEBOUNCE_MS = 300

/**
 * Remembers for which list and query each row was loaded, because other screens load their rows into the same store.
 * `changed` is aborted when the user changes anything after that. `unconfirmed` was the number of changes without a
 * response at that time. `loadedAt` is the time when the first page was loaded.
 */
const loadedFor = new WeakMap<object, { list: string; changed: AbortSignal; unconfirmed: number; loadedAt: number }>()

/**
 * Loads the rows of a list screen page by page. `ListPage` displays the result. A new refresh cancels the previous one,
 * only one page loads at a time, and responses are ignored after the user has left the screen.
 */
export function usePagedList<T extends object, Q extends object, F extends string = never>(
  source: PagedSource<T, Q, F>,
): PagedList<T, F> {
  const { paging = 'skip', pageSize = 10, search = createLocalSearch<F>(), keyOf } = source
  const route = navigation.currentRoute()
  const savedScrollTop = takeScrollPosition()
  let query = source.query(search.get())
  const isReturning = savedScrollTop !== undefined && rowsMatchQuery()

  const state = ref<LoadState>(isReturning ? LoadState.finished : LoadState.loading)
  const refreshes = ref(0)
  /** Whether the rows in the store belong to this list. Before the first response, they may belong to another one. */
  const showsRows = ref(isReturning)
  const rows = computed(() => (showsRows.value ? withoutDuplicates(source.rows()) : []))
  const outdated = ref(false)
  /** Whether the last page has added no rows. */
  const hasEnded = ref(false)

  /** False from the start of a refresh until it succeeds, because no page may be added to the old rows. */
  let canAppend = isReturning
  let abortController: AbortController | undefined
  let typingTimer: ReturnType<typeof setTimeout> | undefined
  let hasLeft = false
  /** Whether the last request got no response. */
  let shouldRetry = false
  /** Whether the last rows are an additional page, which the user has not scrolled to. */
  let hasSparePage = false
  let loadedAt = isReturning ? readLoadTime() : Date.now()

  onScopeDispose(() => {
    hasLeft = true
    cancelLoad()
  })
  if (!isReturning) void Promise.resolve(source.prepare?.()).then(loadInitially, loadInitially)
  else if (mustReloadOnReturn()) void loadSameRows()
  onActionsFinished(reloadAfterChange)
  watch(countUnconfirmedChanges, reloadAfterChange)
  useTimedRefresh(loadMore, MINUTE_MS, () => shouldRetry)
  // A filter such as "今天" matches other rows on the next day.
  onNewDay(() => isSame(source.query(search.get()), query) || loadSameRows())
  reloadAfterBreak(reloadInBackground, () => loadedAt)

  /** Loads the first page, unless the screen has already refreshed the list during `prepare`. */
  function loadInitially(): void {
    if (!abortController && !showsRows.value) void refresh()
  }

  async function refresh(): Promise<boolean> {
    if (!(await loadFirstRows(pageSize))) return false
    hasSparePage = false
    refreshes.value += 1
    return rows.value.length > 0
  }

  async function loadSameRows(count = countLoaded()): Promise<void> {
    const getOrder = () => rows.value.map((row) => keyOf?.(row) ?? row)
    const before = getOrder()
    const isLoaded = await loadFirstRows(Math.ceil(count / pageSize || 1) * pageSize)
    // Rows may have moved while the user was about to tap one.
    if (isLoaded && !isSame(getOrder().slice(0, before.length), before)) blockTaps()
  }

  async function reloadInBackground(): Promise<void> {
    const previousState = state.value
    if (previousState === LoadState.loading) return
    // Load a spare page, because new rows may have moved those that the user is reading.
    await loadSameRows(countLoaded() + (hasSparePage ? 0 : pageSize))
    if (state.value !== LoadState.failed) {
      hasSparePage = true
      return
    }
    // Show no error. `reloadAfterBreak` tries again.
    state.value = previousState
    shouldRetry = false
  }

  /**
   * Reloads the rows, unless a refresh is in flight or will follow the user's input. Its response includes the change,
   * because `sendRead` repeats stale requests.
   */
  function reloadAfterChange(): void {
    const isRefreshing = state.value === LoadState.loading && !canAppend
    // The user's action may also have cleared the search, as an order does.
    const isSearchChanged = abortController && !isSame(source.query(search.get()), query)
    if (!isRefreshing || isSearchChanged) void loadSameRows()
  }

  function loadFirstRows(size: number): Promise<boolean> {
    canAppend = false
    query = source.query(search.get())
    outdated.value = !rowsMatchQuery()
    return load('refresh', getPageAfter(0, size))
  }

  async function loadMore(): Promise<void> {
    if (abortController || typingTimer) return
    if (canAppend && !mayHaveShrunk()) {
      hasSparePage = false
      await load('append', getPageAfter(countLoaded(), pageSize))
    } else {
      // Show a new search from its top. Otherwise, keep the scroll position.
      await (outdated.value || !showsRows.value ? refresh() : loadSameRows())
    }
  }

  /** Returns whether the request succeeded. A newer request cancels it. */
  async function load(action: 'refresh' | 'append', page: object): Promise<boolean> {
    if (hasLeft) return false
    cancelLoad()
    shouldRetry = false
    state.value = LoadState.loading
    const { signal } = (abortController = new AbortController())
    const data = { ...query, ...page }
    const before = countLoaded()
    let failed = false
    try {
      await source[action]({ id: useLoginStore().getUserId, data, signal })
      if (!signal.aborted) {
        if (action === 'refresh') loadedAt = Date.now()
        markRows()
      }
    } catch (error) {
      if (error instanceof Abandoned) return false
      failed = true
      shouldRetry = hasNoServiceResponse(error)
    }
    if (signal.aborted) return false
    abortController = undefined
    state.value = failed ? LoadState.failed : LoadState.finished
    if (failed) return false
    showsRows.value = canAppend = true
    outdated.value = false
    hasEnded.value = action === 'append' && countLoaded() === before
    return true
  }

  function cancelLoad(): void {
    clearTimeout(typingTimer)
    abortController?.abort()
    abortController = typingTimer = undefined
  }

  /**
   * Returns the parameters for the page after `count` rows. Rounds up to whole pages, because the server may have sent
   * incomplete ones.
   */
  function getPageAfter(count: number, size: number): object {
    const pages = Math.ceil(count / pageSize)
    return paging === 'pageNum' ? { pageNum: pages, pageSize: size } : { [paging]: pages * pageSize, limit: size }
  }

  function setKeyword(keyword: string): void {
    const isChanged = keyword !== search.get().keyword
    search.set({ ...search.get(), keyword })
    // The user has submitted the same keyword again, for example with Enter, so search without a delay.
    if (!isChanged) return void refresh()
    cancelLoad()
    canAppend = false
    outdated.value = true
    state.value = LoadState.loading
    typingTimer = setTimeout(refresh, SEARCH_DEBOUNCE_MS)
  }

  function setFilter(field: F, choice: SavedOption[]): void {
    const { keyword, filter } = search.get()
    search.set({ keyword, filter: { ...filter, [field]: choice } })
    void refresh()
  }

  function clearFilters(): void {
    const { keyword, filter } = search.get()
    search.set({ ...emptySearch(...(Object.keys(filter) as F[])), keyword })
    void refresh()
  }

  function countLoaded(): number {
    if (!showsRows.value) return 0
    return source.loaded ? source.loaded() : source.rows().length
  }

  /** If a new row arrives between two pages, the second page repeats the last row of the first one. */
  function withoutDuplicates(storedRows: readonly T[]): readonly T[] {
    return keyOf ? [...new Map(storedRows.map((row) => [keyOf(row), row])).values()] : storedRows
  }

  /** Whether the rows in the store were loaded by this list with the current query. */
  function rowsMatchQuery(): boolean {
    const [storedRows, key] = [source.rows(), getListKey()]
    return storedRows.length > 0 && storedRows.every((row) => loadedFor.get(toRaw(row))?.list === key)
  }
  /** Whether a change by the user may have removed rows from the list. The next page would then skip as many rows. */
  function mayHaveShrunk(): boolean {
    return source.rows().some((row) => loadedFor.get(toRaw(row))?.changed.aborted)
  }
  /** Whether a change since the rows were loaded got no response. The service may have applied it nevertheless. */
  function mayBeOutdated(): boolean {
    return source.rows().some((row) => loadedFor.get(toRaw(row))?.unconfirmed !== countUnconfirmedChanges())
  }
  function mustReloadOnReturn(): boolean {
    if (source.onReturn === 'refetch' || mayBeOutdated()) return true
    return (source.onReturn || isFiltered()) && mayHaveShrunk()
  }
  function isFiltered(): boolean {
    return Object.values<readonly SavedOption[]>(search.get().filter).some(({ length }) => length > 0)
  }
  function markRows(): void {
    const loaded = { list: getListKey(), changed: getChangeSignal(), unconfirmed: countUnconfirmedChanges(), loadedAt }
    for (const row of source.rows()) loadedFor.set(toRaw(row), loaded)
  }
  function readLoadTime(): number {
    const [first] = source.rows()
    return (first && loadedFor.get(toRaw(first))?.loadedAt) ?? Date.now()
  }
  function getListKey(): string {
    return `${route} ${JSON.stringify(query)}`
  }

  return proxyRefs({
    rows,
    keyOf,
    state,
    hasMore: computed(() => {
      if (hasEnded.value) return false
      return source.total ? countLoaded() < (source.total() ?? 0) : countLoaded() > 0 && countLoaded() % pageSize === 0
    }),
    loadedCount: computed(countLoaded),
    outdated,
    search: computed(search.get),
    refreshes,
    savedScrollTop: isReturning ? savedScrollTop : undefined,
    refresh,
    reloadRows: loadSameRows,
    loadMore,
    setKeyword,
    setFilter,
    clearFilters,
  })
}
