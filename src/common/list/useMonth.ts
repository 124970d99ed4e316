import { computed, shallowRef, toRaw, watch, type ComputedRef } from 'vue'
import { actionsEnded, afterActions } from '@/store/requests/sent'
import type { StatisticsRow } from '@/store/records/statistics'
import { DebugLog } from '@/util/debugLog'
import type { StatisticsQuery } from '../charts/statisticsPresets'
import type { PagedList } from './usePagedList'

interface MonthSource {
  /** The query for the month's figures; undefined while its subject is unknown. */
  query: () => StatisticsQuery | undefined
  fetch: (payload: { data: StatisticsQuery }) => Promise<unknown>
  /** The rows as the store keeps them. */
  held: () => readonly StatisticsRow[]
}

/** For the rows in a store: the query that they answer, and how many actions had ended by then. */
const answered = new WeakMap<object, { question: string; actions: number }>()

/**
 * The month's figures for the line above a list; undefined while the store holds none, or those of another project or
 * person. They are loaded again when the user comes back before the answer, or after he has changed something.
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
