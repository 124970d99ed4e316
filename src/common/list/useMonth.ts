import { computed, watch, type ComputedRef } from 'vue'
import type { StatisticsRow } from '@/store/records/statistics'
import { afterActions } from '@/store/requests/underWay'
import type { StatisticsQuery } from '../charts/statisticsPresets'
import { keepForDay, useKeptForDay } from '../page/keepForDay'
import { onNewDay } from '../page/onNewDay'
import { untilAnswered } from '../page/untilAnswered'
import type { PagedList } from './usePagedList'

/** The figures that came last, so that they are there at once when the user comes back from a row. */
const last = keepForDay<{ question: string; rows: readonly StatisticsRow[] }>()

/**
 * The month's figures for the line above a list; undefined while they are unknown. `query` names the project or person
 * that they are about, once it is known.
 */
export function useMonth(
  list: Pick<PagedList<object, never>, 'refreshes' | 'returnTo'>,
  query: () => StatisticsQuery | undefined,
  fetch: (payload: { data: StatisticsQuery }) => Promise<readonly StatisticsRow[]>,
): ComputedRef<readonly StatisticsRow[] | undefined> {
  const question = computed(() => JSON.stringify(query()))
  const known = useKeptForDay(last)

  async function count(): Promise<void> {
    const data = query()
    if (data) known.value = { question: question.value, rows: await fetch({ data }) }
  }
  const recount = untilAnswered(count)
  onNewDay(recount)

  watch(() => list.refreshes, recount)
  if (list.returnTo !== undefined) {
    void recount()
    afterActions(recount)
  }
  return computed(() => (known.value && known.value.question === question.value ? known.value.rows : undefined))
}
