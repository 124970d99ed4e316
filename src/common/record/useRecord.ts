import { computed, onScopeDispose, proxyRefs, ref, shallowRef } from 'vue'
import { readDraftParts, useDraft } from '@/app/useDraft'
import { hasNoServiceResponse, RequestError } from '@/store/requests/requestError'
import { onActionsFinished } from '@/store/requests/inFlight'
import { Abandoned } from '@/store/requests/context'
import { DebugLog } from '@/util/debugLog'
import { getCopy } from '@/util/values'
import { LoadState } from '../page/loadState'
import { reloadAfterBreak } from '../page/reloadAfterBreak'
import { MINUTE_MS, useTimedRefresh } from '../page/useTimedRefresh'

interface RecordSource<T extends object, K extends object> {
  /** Loads the record, usually into the store. A failed request shows its own message. */
  load: () => Promise<unknown>
  /** Returns the loaded record; undefined if there is none, or if the store contains a different one. */
  current: () => T | undefined
  /** Returns the fields that the previous list has loaded. They are shown until the record itself has loaded. */
  preview?: () => K | undefined
}

export interface ShownRecord<T extends object, K extends object = T> {
  /** The loaded record, on which the user can act. */
  readonly current: T | undefined
  /** The record to display: at first the fields from the list, and after a failed refresh the old record. */
  readonly shown: T | K | undefined
  readonly state: LoadState
  /** The record as the user saw it, if `confirmUnchanged` has stopped an action because the record has changed. */
  former?: T
  /**
   * The record before and after it was reloaded in the background, or after a restart of the app. The user may not have
   * noticed any changes.
   */
  unseenReload?: { before: T; after: T }
  /** Reloads the record. Resolves to false if that fails. */
  refresh: () => Promise<boolean>
}

/**
 * Loads the record of a detail screen when the screen opens. `RecordPage` displays the result. Use `bindToRecord` and
 * `confirmUnchanged` for the user's actions on the record.
 */
export function useRecord<T extends object, K extends object = T>(source: RecordSource<T, K>): ShownRecord<T, K> {
  const current = computed(source.current)
  const shown = computed<T | K | undefined>((previous) => current.value ?? previous ?? source.preview?.())
  const state = ref<LoadState>(LoadState.loading)
  const former = shallowRef<T>()
  const unseenReload = shallowRef<{ before: T; after: T }>()
  let latestRequest = 0
  let hasLeft = false
  let shouldRetry = false
  let loadedAt = Date.now()
  onScopeDispose(() => (hasLeft = true))
  useDraft<T>('record', {
    read: () => unseenReload.value?.before ?? current.value,
    isFilled: () => false,
    restore: (seen) => (unseenReload.value = { before: seen, after: seen }),
  })

  async function refresh(): Promise<boolean> {
    // The user may have opened another record meanwhile, which this one must not replace.
    if (hasLeft) return false
    const request = ++latestRequest
    state.value = LoadState.loading
    shouldRetry = false
    let isLoaded = false
    try {
      await source.load()
      loadedAt = Date.now()
      isLoaded = current.value !== undefined
    } catch (error) {
      shouldRetry = hasNoServiceResponse(error)
      if (!(error instanceof Abandoned)) DebugLog.log(error)
    }
    // An older load must not change the state of a newer one.
    if (request === latestRequest) state.value = isLoaded ? LoadState.finished : LoadState.failed
    return isLoaded
  }
  /** Reloads the record although the user has not asked for it. */
  async function refreshUnseen(): Promise<void> {
    const reload = unseenReload.value
    if ((await refresh()) && reload && current.value) reload.after = getCopy(current.value)
  }
  void useTimedRefresh(refreshUnseen, MINUTE_MS, () => shouldRetry && !current.value)()
  async function reloadInBackground(): Promise<void> {
    // If the user has begun to fill in a form, its record is checked when they send it; see `confirmUnchanged`.
    if (!current.value || Object.keys(readDraftParts()).length) return
    // Set before the request, so that `confirmUnchanged` can reset it even if the response arrives later.
    unseenReload.value ??= { before: getCopy(current.value), after: getCopy(current.value) }
    await refreshUnseen()
  }
  reloadAfterBreak(reloadInBackground, () => loadedAt)
  // An action started on the previous screen may still change this record.
  onActionsFinished(refresh)

  return proxyRefs({ current, shown, state, former, unseenReload, refresh })
}

/**
 * Returns a function that binds an action to the record. The action gets the result of `getPart`, and isn't called while
 * there is no `current` record. If one of its requests fails, the record is reloaded: another user may have changed it,
 * or the action may have succeeded although there was no response.
 */
export function bindToRecord<T extends object, P>(
  record: Pick<ShownRecord<T>, 'current' | 'refresh'>,
  getPart: (record: T) => P,
) {
  return (action: (part: P) => unknown) => async () => {
    try {
      if (record.current) await action(getPart(record.current))
    } catch (error) {
      if (error instanceof RequestError) void record.refresh()
      throw error
    }
  }
}
