import { computed, watch, type ComputedRef } from 'vue'
import { onActionsFinished } from '@/store/requests/inFlight'
import { useDailyCache } from '../page/useDailyCache'
import { onNewDay } from '../page/onNewDay'
import { retryUntilLoaded } from '../page/retryUntilLoaded'
import type { PagedList } from './usePagedList'

/**
 * The month's figures for the line above a list; undefined while they are unknown. `query` names the project or person
 * that they are about, once it is known.
 */
export function useMonthlyStatistics<Q extends object, A>(
  list: Pick<PagedList<object, never>, 'refreshes' | 'savedScrollTop'>,
  query: () => Q | undefined,
  fetch: (payload: { data: Q }) => Promise<A>,
): ComputedRef<A | undefined> {
  const question = computed(() => JSON.stringify(query()))
  /** Kept, so that they are there at once when the user comes back from a row. */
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
