import { ref, shallowRef, watch, type Ref } from 'vue'
import { isConnectionPoor } from '@/store/requests/connectionStatus'
import { RequestError } from '@/store/requests/requestError'
import { onActionsFinished } from '@/store/requests/inFlight'
import { LoadState } from './loadState'
import { MINUTE_MS, useTimedRefresh } from './useTimedRefresh'

/** Waits for one part of the data. If its request fails, returns the `old` value, and the refresh counts as failed. */
export type LoadPart = <P>(request: Promise<P>, old: P | undefined) => Promise<P | undefined>

interface LiveData<T> {
  /** The latest data, possibly from an earlier visit. It stays if a refresh fails. */
  shown: Readonly<Ref<T | undefined>>
  state: Readonly<Ref<LoadState>>
  /** For pull-to-refresh. Returns whether all data has loaded. */
  refresh: () => Promise<boolean>
  /** Reloads after a change by the user, because a refresh that is already running may have missed it. */
  update: () => Promise<void>
  /** Shows an accepted change immediately, because `update` takes a while on a slow connection. */
  applyChange: (change: (shown: T) => T) => void
}

/**
 * Loads data that changes by itself, for a home screen or a board, and reloads it after each `period`. `load` may
 * combine several requests: it passes each to `part`, so that one failure does not affect the others. If `shown` is a
 * cached value, a user who comes back first sees the previous data, even offline.
 */
export function useLiveData<T extends object>(
  load: (part: LoadPart) => Promise<T>,
  shown: Ref<T | undefined> = shallowRef(),
  period = MINUTE_MS,
): LiveData<T> {
  const state = ref<LoadState>(LoadState.loading)
  let changes = 0

  const refreshNow = useTimedRefresh(async () => {
    state.value = LoadState.loading
    const changesBefore = changes
    let isComplete = true
    const part: LoadPart = (request, old) =>
      request.catch((error: unknown) => {
        if (!(error instanceof RequestError)) throw error
        isComplete = false
        return old
      })
    try {
      const loaded = await load(part)
      // A load that started before a change would undo it on the screen. The next one includes the change.
      if (changesBefore === changes || !shown.value) shown.value = loaded
      state.value = isComplete ? LoadState.finished : LoadState.failed
    } catch (error) {
      state.value = LoadState.failed
      throw error
    }
  }, period)
  void refreshNow()
  // The `online` event is not enough, because a phone can lose the connection without being offline.
  watch(isConnectionPoor, (isPoor) => {
    if (!isPoor && state.value === LoadState.failed) void refreshNow()
  })
  // An action started on another screen may still change this data.
  onActionsFinished(() => refreshNow({ force: true }))

  return {
    shown,
    state,
    async refresh() {
      await refreshNow()
      return state.value === LoadState.finished
    },
    update: () => refreshNow({ force: true }),
    applyChange(change) {
      changes += 1
      if (shown.value) shown.value = change(shown.value)
    },
  }
}
