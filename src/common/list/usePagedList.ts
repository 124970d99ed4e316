import { computed, onScopeDispose, proxyRefs, ref, shallowRef, toRaw, watch } from 'vue'
import { navigation } from '@/app/navigation'
import { useLoginStore } from '@/store/modules/login'
import { emptySearch, type SavedOption, type SearchFilterData } from '@/store/searchData'
import { hasNoServiceResponse } from '@/store/requests/requestError'
import { getChangeSignal } from '@/store/requests/inFlight'
import { Abandoned } from '@/store/requests/context'
import type { ApiActionPayload } from '@/store/types'
import { blockTaps } from '@/ui/blockTaps'
import { takeScrollPosition } from '@/util/scrollPosition'
import { isSame } from '@/util/values'
import { LoadState } from '../page/loadState'
import { reloadAfterBreak } from '../page/reloadAfterBreak'
import { createLocalSearch, hasQueriedState, type SearchAccess } from './listSearch'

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
   * When the user comes back from a record, the list first shows the same rows as before. It then reloads them if the
   * user has changed anything since or, with this option, always.
   */
  onReturn?: 'refetch'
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
  /** Reloads the rows, or only the first `count` rows, and keeps the scroll position. */
  reloadRows: (count?: number) => Promise<void>
  /** Loads the next page, or reloads the current rows if that has failed before. Called near the end of the list. */
  loadMore: () => void
  setKeyword: (keyword: string) => void
  setFilter: (field: F, choice: SavedOption[]) => void
  /** Clears all filters, but keeps the keyword. */
  clearFilters: () => void
}

const SEARCH_DEBOUNCE_MS = 300

/** Describes how rows were loaded. */
interface Load {
  route: string | undefined
  query: object
  time: number
  /** Aborted when the next change by the user ends. The rows are then outdated. */
  changeSignal: AbortSignal
  /** The number of rows that the user has scrolled to. */
  rowsInUse: number
  /** Whether the last page has added no rows. */
  hasEnded: boolean
}

/** Remembers how each row was loaded, because other screens load their rows into the same store. */
const loads = new WeakMap<object, Load>()

/**
 * Loads the rows of a list screen page by page. `ListPage` displays the result. Each request cancels the previous one,
 * and responses are ignored after the user has left the screen.
 *
 * When the search changes, wherever the change comes from, the list starts again from its first page. After each change
 * by the user, and when the rows get old (see `reloadAfterBreak`), it reloads them and keeps the scroll position. A row
 * disappears at once if its state no longer matches the query.
 */
export function usePagedList<T extends object, Q extends object, F extends string = never>(
  source: PagedSource<T, Q, F>,
): PagedList<T, F> {
  const { paging = 'skip', pageSize = 10, search = createLocalSearch<F>(), keyOf } = source
  const route = navigation.currentRoute()
  const savedScrollTop = takeScrollPosition()

  /** The query of the latest refresh. The next pages use it, too. */
  const query = shallowRef(source.query(search.get()))
  /** How the rows were loaded, if the user comes back to them. */
  const previous = savedScrollTop === undefined ? undefined : findLoad(source.rows(), route, query.value)
  /** How the displayed rows were loaded. Undefined until the first response: the store may have rows of another list. */
  const displayed = shallowRef(previous)
  const state = ref<LoadState>(previous ? LoadState.finished : LoadState.loading)
  const refreshes = ref(0)

  let lastAction: 'refresh' | 'append' = 'refresh'
  /** The time of the last request; 0 if it got no response. */
  let loadTime = previous?.time ?? Date.now()
  let abortController: AbortController | undefined
  let hasLeft = false

  const outdated = computed(() => !isSame(displayed.value?.query, query.value))
  const rows = computed(() => {
    if (!displayed.value) return []
    const matchingRows = source.rows().filter((row) => hasQueriedState(row, loads.get(toRaw(row))?.query))
    // If a new row arrives between two pages, the second page repeats the last row of the first one.
    return keyOf ? [...new Map(matchingRows.map((row) => [keyOf(row), row])).values()] : matchingRows
  })
  const loadedCount = computed(() => (displayed.value ? (source.loaded?.() ?? source.rows().length) : 0))
  const hasMore = computed(() => {
    if (displayed.value?.hasEnded) return false
    if (source.total) return loadedCount.value < (source.total() ?? 0)
    return loadedCount.value > 0 && loadedCount.value % pageSize === 0
  })

  // Rows may move while the user is about to tap one, unless they belong to a new search.
  watch(
    () => rows.value.map((row) => keyOf?.(row) ?? row),
    (order, before) => {
      const hasMoved = !isSame(order.slice(0, before.length), before.slice(0, order.length))
      if (hasMoved && !outdated.value) blockTaps()
    },
    { flush: 'sync' },
  )
  watch(search.get, ({ keyword }, before) => loadFirstPage(keyword === before.keyword ? 0 : SEARCH_DEBOUNCE_MS))
  onScopeDispose(() => {
    hasLeft = true
    abortController?.abort()
  })
  if (!previous) void Promise.resolve(source.prepare?.()).then(loadInitially, loadInitially)
  else if (source.onReturn === 'refetch' || previous.changeSignal.aborted) void reload()
  else previous.changeSignal.addEventListener('abort', reload)
  reloadAfterBreak(
    // If the last page got no response, only that page is missing.
    async () => (state.value === LoadState.finished ? reload() : loadMore()),
    () => loadTime,
  )

  /** Loads the first page, unless the screen has already refreshed the list during `prepare`. */
  function loadInitially(): void {
    if (!abortController) void loadFirstPage()
  }

  async function loadFirstPage(delayMs?: number): Promise<boolean> {
    if (!(await load('refresh', pageSize, delayMs))) return false
    refreshes.value += 1
    return rows.value.length > 0
  }

  /** By default, loads a spare page, because new rows may have moved those that the user is reading. */
  async function reloadRows(count = (displayed.value?.rowsInUse ?? pageSize) + pageSize): Promise<void> {
    await load('refresh', Math.ceil(count / pageSize || 1) * pageSize)
  }

  /** Shows a new search from its top. Otherwise, keeps the scroll position. */
  async function reload(): Promise<void> {
    await (outdated.value ? loadFirstPage() : reloadRows())
  }

  async function loadMore(): Promise<void> {
    if (state.value === LoadState.loading) return
    // After a failed refresh, the next page would not fit the old rows.
    if (state.value === LoadState.failed && lastAction === 'refresh') await reload()
    else await load('append', pageSize)
  }

  /**
   * Loads the first `size` rows, or appends the next page. Returns whether it has succeeded. The next call cancels it,
   * also during the delay.
   */
  async function load(action: 'refresh' | 'append', size: number, delayMs = 0): Promise<boolean> {
    if (hasLeft) return false
    abortController?.abort()
    const { signal } = (abortController = new AbortController())
    const changeSignal = getChangeSignal()
    changeSignal.addEventListener('abort', reload)
    state.value = LoadState.loading
    lastAction = action
    loadTime = Date.now()
    if (action === 'refresh') query.value = source.query(search.get())
    const countBefore = action === 'refresh' ? 0 : loadedCount.value
    if (delayMs) await new Promise((resolve) => setTimeout(resolve, delayMs))
    if (signal.aborted) return false
    try {
      const data = { ...query.value, ...getPageAfter(countBefore, size) }
      await source[action]({ id: useLoginStore().getUserId, data, signal })
    } catch (error) {
      if (signal.aborted || error instanceof Abandoned) return false
      if (hasNoServiceResponse(error)) loadTime = 0
      state.value = LoadState.failed
      return false
    }
    if (signal.aborted) return false
    // A reload includes a spare page, to which the user has not scrolled.
    const rowsInUse = action === 'append' ? loadedCount.value : Math.max(size - pageSize, pageSize)
    const hasEnded = action === 'append' && loadedCount.value === countBefore
    const current = { route, query: query.value, time: loadTime, changeSignal, rowsInUse, hasEnded }
    for (const row of source.rows()) loads.set(toRaw(row), current)
    displayed.value = current
    state.value = LoadState.finished
    return true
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
    // The user has submitted the same keyword again, for example with Enter, so search without a delay.
    if (keyword === search.get().keyword) void loadFirstPage()
    else search.set({ ...search.get(), keyword })
  }

  function setFilter(field: F, choice: SavedOption[]): void {
    const { keyword, filter } = search.get()
    search.set({ keyword, filter: { ...filter, [field]: choice } })
  }

  function clearFilters(): void {
    const { keyword, filter } = search.get()
    search.set({ ...emptySearch(...(Object.keys(filter) as F[])), keyword })
  }

  return proxyRefs({
    rows,
    keyOf,
    state,
    hasMore,
    loadedCount,
    outdated,
    search: computed(search.get),
    refreshes,
    savedScrollTop: previous && savedScrollTop,
    // Event handlers pass their event.
    refresh: () => loadFirstPage(),
    reloadRows,
    loadMore,
    setKeyword,
    setFilter,
    clearFilters,
  })
}

/** Returns how the rows were loaded, if it was by the list of this route and with this query. */
function findLoad(rows: readonly object[], route: string | undefined, query: object): Load | undefined {
  const [first, ...others] = rows.map((row) => loads.get(toRaw(row)))
  const isCurrent = first?.route === route && isSame(first?.query, query) && others.every((load) => load === first)
  return isCurrent ? first : undefined
}
