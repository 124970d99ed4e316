import { computed, onScopeDispose, proxyRefs, ref, shallowRef } from 'vue'
import { readDraftParts, useDraft } from '@/app/useDraft'
import { hasNoServiceResponse, RequestError } from '@/store/requests/requestError'
import { onActionsFinished } from '@/store/requests/inFlight'
import { Abandoned } from '@/store/requests/context'
import { DebugLog } from '@/util/debugLog'
import { getCopy, isSame } from '@/util/values'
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
  /**
   * Returns the record as the user last saw it. That is the `current` one, unless the app has reloaded it without being
   * asked, and one of the compared fields has changed.
   */
  getSeen?(getComparedFields: (record: T) => unknown): T | undefined
  /** The record before the changes that have stopped the user's action. The page should list these changes. */
  former?: T
  /** Reloads the record for the user, who then sees any changes. Resolves to false if that fails. */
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
  /** The record as the user last saw it, if the app has reloaded it since: in the background, or after a restart. */
  let seen: T | undefined
  /** A copy of the record as it was last loaded. Some forms write the user's input into `current`. */
  let loaded: T | undefined
  let latestRequest = 0
  let hasLeft = false
  let shouldRetry = false
  let loadedAt = Date.now()
  onScopeDispose(() => (hasLeft = true))
  useDraft<T>('record', {
    read: () => seen ?? current.value,
    isFilled: () => false,
    restore: (saved) => (seen = saved),
  })

  async function load(): Promise<boolean> {
    // The user may have opened another record meanwhile, which this one must not replace.
    if (hasLeft) return false
    const request = ++latestRequest
    state.value = LoadState.loading
    shouldRetry = false
    let isLoaded = false
    try {
      await source.load()
      loadedAt = Date.now()
      loaded = getCopy(current.value)
      isLoaded = loaded !== undefined
    } catch (error) {
      shouldRetry = hasNoServiceResponse(error)
      if (!(error instanceof Abandoned)) DebugLog.log(error)
    }
    // An older load must not change the state of a newer one.
    if (request === latestRequest) state.value = isLoaded ? LoadState.finished : LoadState.failed
    return isLoaded
  }
  async function refresh(): Promise<boolean> {
    const wasLoaded = loaded !== undefined
    const isLoaded = await load()
    // On the first load after a restart, the user can't see what has changed.
    if (wasLoaded && isLoaded) seen = undefined
    return isLoaded
  }
  void useTimedRefresh(load, MINUTE_MS, () => shouldRetry && !current.value)()
  async function reloadInBackground(): Promise<void> {
    // If the user has begun to fill in a form, its record is checked when they send it; see `confirmUnchanged`.
    if (!current.value || Object.keys(readDraftParts()).length) return
    // Set before the request, because its response may arrive after a change by the user.
    seen ??= getCopy(current.value)
    await load()
  }
  reloadAfterBreak(reloadInBackground, () => loadedAt)
  // An action started on the previous screen may still change this record.
  onActionsFinished(load)

  function getSeen(getComparedFields: (record: T) => unknown): T | undefined {
    const isChanged = seen && loaded && !isSame(getComparedFields(seen), getComparedFields(loaded))
    return isChanged ? seen : current.value
  }
  return proxyRefs({ current, shown, state, getSeen, former, refresh })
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
