import { computed, watch, type ComputedRef } from 'vue'
import { onActionsFinished } from '@/store/requests/inFlight'
import { useDailyCache } from '../page/useDailyCache'
import { onNewDay } from '../page/onNewDay'
import { retryUntilLoaded } from '../page/retryUntilLoaded'
import type { PagedList } from './usePagedList'

/**
 * Loads this month's statistics for the text above a list. `query` returns undefined until the project or person is
 * known.
 */
export function useMonthlyStatistics<Q extends object, A>(
  list: Pick<PagedList<object, never>, 'refreshes' | 'savedScrollTop'>,
  query: () => Q | undefined,
  fetch: (payload: { data: Q }) => Promise<A>,
): ComputedRef<A | undefined> {
  const question = computed(() => JSON.stringify(query()))
  /** Cached, so that the statistics show immediately when the user comes back from a record. */
  const known = useDailyCache<{ question: string; answer: A }>('month')

  async function count(): Promise<void> {
    const data = query()
    if (data) known.value = { question: question.value, answer: await fetch({ data }) }
  }
  const recount = retryUntilLoaded(count)
  onNewDay(recount)

  watch(() => list.refreshes, recount)
  if (list.savedScrollTop !== undefined) {
    void recount()
    onActionsFinished(recount)
  }
  return computed(() => (known.value && known.value.question === question.value ? known.value.answer : undefined))
}
