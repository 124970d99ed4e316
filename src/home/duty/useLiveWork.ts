import { ref, shallowRef, type Ref, type ShallowRef } from 'vue'
import { LoadState } from '@/common/list/usePagedList'
import { useTimedRefresh } from '@/common/page/useTimedRefresh'

const PERIOD = 60_000

interface LiveWork<T> {
  /** What was loaded last; a failed refresh leaves it. */
  shown: Readonly<ShallowRef<T | undefined>>
  state: Readonly<Ref<LoadState>>
  /** For a pull: tells whether there was an answer. */
  refresh: () => Promise<boolean>
  /** After something that the user did: a refresh that was under way has not seen it yet. */
  update: () => Promise<void>
}

/** The work under way, as a working home shows it: loaded on entry and again every minute. */
export function useLiveWork<T extends object>(load: () => Promise<T>): LiveWork<T> {
  const shown = shallowRef<T>()
  const state = ref<LoadState>(LoadState.loading)

  const refreshNow = useTimedRefresh(async () => {
    state.value = LoadState.loading
    try {
      shown.value = await load()
      state.value = LoadState.finished
    } catch (error) {
      state.value = LoadState.failed
      throw error
    }
  }, PERIOD)
  void refreshNow()

  return {
    shown,
    state,
    async refresh() {
      await refreshNow()
      return state.value === LoadState.finished
    },
    update: () => refreshNow({ anew: true }),
  }
}
