import { computed, watch, type ComputedRef } from 'vue'
import { afterActions } from '@/store/requests/underWay'
import { useKeptForDay } from '../page/useKeptForDay'
import { onNewDay } from '../page/onNewDay'
import { untilAnswered } from '../page/untilAnswered'
import type { PagedList } from './usePagedList'

/**
 * The month's figures for the line above a list; undefined while they are unknown. `query` names the project or person
 * that they are about, once it is known.
 */
export function useMonth<Q extends object, A>(
  list: Pick<PagedList<object, never>, 'refreshes' | 'returnTo'>,
  query: () => Q | undefined,
  fetch: (payload: { data: Q }) => Promise<A>,
): ComputedRef<A | undefined> {
  const question = computed(() => JSON.stringify(query()))
  /** Kept, so that they are there at once when the user comes back from a row. */
  const known = useKeptForDay<{ question: string; answer: A }>('month')

  async function count(): Promise<void> {
    const data = query()
    if (data) known.value = { question: question.value, answer: await fetch({ data }) }
  }
  const recount = untilAnswered(count)
  onNewDay(recount)

  watch(() => list.refreshes, recount)
  if (list.returnTo !== undefined) {
    void recount()
    afterActions(recount)
  }
  return computed(() => (known.value && known.value.question === question.value ? known.value.answer : undefined))
}
