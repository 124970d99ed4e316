import { computed, watch, type ComputedRef } from 'vue'
import { onActionsFinished } from '@/store/requests/inFlight'
import { useDailyCachedRef } from '../page/useDailyCachedRef'
import { onNewDay } from '../page/onNewDay'
import { reloadAfterBreak } from '../page/reloadAfterBreak'
import { retryUntilLoaded } from '../page/retryUntilLoaded'
import type { PagedList } from './usePagedList'

/**
 * Loads this month's statistics for the text above a list, and reloads them with the list. Nothing is requested while
 * `query` returns undefined, for example until the project has loaded.
 */
export function useMonthlyStatistics<Query extends object, Statistics>(
  list: Pick<PagedList<object, never>, 'refreshes' | 'savedScrollTop'>,
  query: () => Query | undefined,
  fetch: (payload: { data: Query }) => Promise<Statistics>,
): ComputedRef<Statistics | undefined> {
  const queryKey = computed(() => JSON.stringify(query()))
  /** Cached, so that the statistics show immediately when the user comes back from a record. */
  const cache = useDailyCachedRef<{ queryKey: string; statistics: Statistics }>('month')
  let loadedAt = Date.now()

  async function load(): Promise<void> {
    const [data, requestedKey] = [query(), queryKey.value]
    if (!data) return
    const statistics = await fetch({ data })
    loadedAt = Date.now()
    // The user may have selected another project, whose statistics have already loaded.
    if (requestedKey === queryKey.value) cache.value = { queryKey: requestedKey, statistics }
  }
  const reload = retryUntilLoaded(load)
  onNewDay(reload)
  reloadAfterBreak(load, () => loadedAt)

  watch(() => list.refreshes, reload)
  // When the user comes back to the list, it shows the same rows again and does not refresh.
  if (list.savedScrollTop !== undefined) {
    void reload()
    onActionsFinished(reload)
  }
  return computed(() => (cache.value && cache.value.queryKey === queryKey.value ? cache.value.statistics : undefined))
}
