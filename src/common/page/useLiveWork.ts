import { ref, type Ref, type ShallowRef } from 'vue'
import { afterActions } from '@/store/requests/underWay'
import { LoadState } from '../list/usePagedList'
import { keepForSession, useKept } from './keepForSession'
import { useTimedRefresh } from './useTimedRefresh'

const MINUTE = 60_000

interface LiveWork<T> {
  /** What was loaded last, at first what was kept of an earlier visit; a failed refresh leaves it. */
  shown: Readonly<ShallowRef<T | undefined>>
  state: Readonly<Ref<LoadState>>
  /** For a pull: tells whether there was an answer. */
  refresh: () => Promise<boolean>
  /** After something that the user did: a refresh that was under way has not seen it yet. */
  update: () => Promise<void>
  /** Shows at once what the server has accepted; on a slow line an update takes a while to bring it. */
  amend: (change: (shown: T) => T) => void
}

/**
 * The work under way, as a working home or a board shows it: loaded on entry and again after each period. Who comes
 * back finds what he has left (`last`), also where there is no connection.
 */
export function useLiveWork<T extends object>(
  load: () => Promise<T>,
  last = keepForSession<T>(),
  period = MINUTE,
): LiveWork<T> {
  const shown = useKept(last)
  const state = ref<LoadState>(LoadState.loading)
  let amendments = 0

  const refreshNow = useTimedRefresh(async () => {
    state.value = LoadState.loading
    const known = amendments
    try {
      const loaded = await load()
      // One that has begun before does not know of the change, and the update that follows does.
      if (known === amendments) shown.value = loaded
      state.value = LoadState.finished
    } catch (error) {
      state.value = LoadState.failed
      throw error
    }
  }, period)
  void refreshNow()
  // Only who comes back can have left something under way that this load has not seen.
  if (shown.value) afterActions(() => refreshNow({ anew: true }))

  return {
    shown,
    state,
    async refresh() {
      await refreshNow()
      return state.value === LoadState.finished
    },
    update: () => refreshNow({ anew: true }),
    amend(change) {
      amendments += 1
      if (shown.value) shown.value = change(shown.value)
    },
  }
}
