import { computed, shallowRef, toRaw, watch, type ComputedRef } from 'vue'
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

/** The question that the rows of a store answer. */
const answered = new WeakMap<object, string>()

/**
 * What the month came to, for the line above a list. The store may hold nothing yet, or the month of another
 * project or person: then there is none, and who comes back too early for the answer has it asked for again.
 */
export function useMonth(
  list: Pick<PagedList<object, never>, 'refreshes' | 'returnTo'>,
  { query, fetch, held }: MonthSource,
): ComputedRef<readonly StatisticsRow[] | undefined> {
  const rows = shallowRef(toRaw(held()))
  const month = computed(() => {
    const data = query()
    return data && answered.get(rows.value) === JSON.stringify(data) ? rows.value : undefined
  })

  function count(): void {
    const data = query()
    if (data) fetch({ data }).then(() => keep(JSON.stringify(data)), DebugLog.log)
  }
  function keep(question: string): void {
    answered.set(toRaw(held()), question)
    rows.value = toRaw(held())
  }

  watch(() => list.refreshes, count)
  if (list.returnTo !== undefined && !month.value) count()
  return month
}
