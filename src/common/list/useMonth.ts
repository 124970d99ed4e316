import { computed, shallowRef, toRaw, watch, type ComputedRef } from 'vue'
import { actionsEnded, afterActions } from '@/store/requests/underWay'
import type { StatisticsRow } from '@/store/records/statistics'
import { DebugLog } from '@/util/debugLog'
import type { StatisticsQuery } from '../charts/statisticsPresets'
import type { PagedList } from './usePagedList'

interface MonthSource {
  /** Whose month it is; nothing while that is not known. */
  query: () => StatisticsQuery | undefined
  fetch: (payload: { data: StatisticsQuery }) => Promise<unknown>
  /** The rows as the store keeps them. */
  held: () => readonly StatisticsRow[]
}

/** The question that the rows of a store answer, and how many actions the user had taken by then. */
const answered = new WeakMap<object, { question: string; actions: number }>()

/**
 * What the month came to, for the line above a list. The store may hold nothing yet, or the month of another
 * project or person: then there is none. Who comes back too early for the answer, or has done something meanwhile,
 * has it asked for again.
 */
export function useMonth(
  list: Pick<PagedList<object, never>, 'refreshes' | 'returnTo'>,
  { query, fetch, held }: MonthSource,
): ComputedRef<readonly StatisticsRow[] | undefined> {
  const rows = shallowRef(toRaw(held()))
  const month = computed(() => {
    const data = query()
    return data && answered.get(rows.value)?.question === JSON.stringify(data) ? rows.value : undefined
  })

  function count(): void {
    const data = query()
    const actions = actionsEnded()
    if (data) fetch({ data }).then(() => keep({ question: JSON.stringify(data), actions }), DebugLog.log)
  }
  function keep(answer: { question: string; actions: number }): void {
    answered.set(toRaw(held()), answer)
    rows.value = toRaw(held())
  }

  watch(() => list.refreshes, count)
  if (list.returnTo !== undefined) {
    if (!month.value || answered.get(rows.value)?.actions !== actionsEnded()) count()
    afterActions(count)
  }
  return month
}
