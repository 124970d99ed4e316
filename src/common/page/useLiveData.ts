import { ref, shallowRef, type Ref } from 'vue'
import { RequestError } from '@/store/requests/requestError'
import { onActionsFinished } from '@/store/requests/inFlight'
import { LoadState } from './loadState'
import { MINUTE, useTimedRefresh } from './useTimedRefresh'

/** Waits for a part of the work. If its request fails, the old part stays, and the refresh counts as failed. */
export type LoadPart = <P>(asked: Promise<P>, old: P | undefined) => Promise<P | undefined>

interface LiveData<T> {
  /** What was loaded last, or kept from an earlier visit; it stays if a refresh fails. */
  shown: Readonly<Ref<T | undefined>>
  state: Readonly<Ref<LoadState>>
  /** For a pull: returns whether everything was answered. */
  refresh: () => Promise<boolean>
  /** Call it after the user has changed something, which a refresh already under way may have missed. */
  update: () => Promise<void>
  /** Shows a change at once after the server has accepted it, because on a slow line the update takes a while. */
  applyChange: (change: (shown: T) => T) => void
}

/**
 * Current work on a home or a board, loaded on entry and again after each period. A user who comes back first sees what
 * he saw last, even without a connection.
 */
export function useLiveData<T extends object>(
  load: (part: LoadPart) => Promise<T>,
  shown: Ref<T | undefined> = shallowRef(),
  period = MINUTE,
): LiveData<T> {
  const state = ref<LoadState>(LoadState.loading)
  let amendments = 0

  const refreshNow = useTimedRefresh(async () => {
    state.value = LoadState.loading
    const known = amendments
    let isWhole = true
    const part: LoadPart = (asked, old) =>
      asked.catch((error: unknown) => {
        if (!(error instanceof RequestError)) throw error
        isWhole = false
        return old
      })
    try {
      const loaded = await load(part)
      // A load that began before the change would undo what is shown; the update that follows has it.
      if (known === amendments || !shown.value) shown.value = loaded
      state.value = isWhole ? LoadState.finished : LoadState.failed
    } catch (error) {
      state.value = LoadState.failed
      throw error
    }
  }, period)
  void refreshNow()
  // An action started on another screen may still change what this load brings.
  onActionsFinished(() => refreshNow({ anew: true }))

  return {
    shown,
    state,
    async refresh() {
      await refreshNow()
      return state.value === LoadState.finished
    },
    update: () => refreshNow({ anew: true }),
    applyChange(change) {
      amendments += 1
      if (shown.value) shown.value = change(shown.value)
    },
  }
}
