import { computed, onScopeDispose, proxyRefs, ref, shallowRef } from 'vue'
import { hasNoServiceResponse, RequestError } from '@/store/requests/requestError'
import { onActionsFinished } from '@/store/requests/inFlight'
import { Abandoned } from '@/store/requests/context'
import { DebugLog } from '@/util/debugLog'
import { LoadState } from '../page/loadState'
import { MINUTE, useTimedRefresh } from '../page/useTimedRefresh'

interface RecordSource<T extends object, K extends object> {
  /** Loads the record into the store. A failed request shows its own message. */
  load: () => Promise<unknown>
  /** The record in the store; undefined if there is none or a different one. */
  held: () => T | undefined
  /** The record's fields from the previous list, shown until the record has loaded. */
  known?: () => K | undefined
}

export interface ShownRecord<T extends object, K extends object = T> {
  /** The current record, on which the user can act. */
  readonly held: T | undefined
  /** The displayed record. After a failed refresh, this is still the old one. */
  readonly shown: T | K | undefined
  readonly state: LoadState
  /** The record as the user saw it, if `confirmUnchanged` has stopped an action because the record has changed. */
  former?: T
  /** Reloads the record. Resolves to false if that fails. */
  refresh: () => Promise<boolean>
}

/** Loads the record of a detail screen. `refresh` reloads it, for example when the user pulls the page down. */
export function useRecord<T extends object, K extends object = T>(source: RecordSource<T, K>): ShownRecord<T, K> {
  const held = computed(source.held)
  const last = computed<T | undefined>((before) => held.value ?? before)
  const state = ref<LoadState>(LoadState.loading)
  const shown = computed(() => last.value ?? source.known?.())
  const former = shallowRef<T>()
  let newest = 0
  let left = false
  let isLost = false
  onScopeDispose(() => (left = true))

  async function refresh(): Promise<boolean> {
    // The user may have opened another record meanwhile, which this one must not replace.
    if (left) return false
    const mine = ++newest
    state.value = LoadState.loading
    isLost = false
    let isRead = false
    try {
      await source.load()
      isRead = held.value !== undefined
    } catch (error) {
      isLost = hasNoServiceResponse(error)
      if (!(error instanceof Abandoned)) DebugLog.log(error)
    }
    // An older load must not change the state of a newer one.
    if (mine === newest) state.value = isRead ? LoadState.finished : LoadState.failed
    return isRead
  }
  // Only a missing record is retried. A loaded one must not change while the user may be deciding about it.
  void useTimedRefresh(refresh, MINUTE, () => isLost && !held.value)()
  // An action started on the previous screen may still change this record.
  onActionsFinished(refresh)

  return proxyRefs({ held, shown, state, former, refresh })
}

/**
 * Binds actions to a part of the record. They do nothing if the record is no longer in the store, even if it is still
 * displayed. If an action fails, the record is reloaded, because another user may have changed it, or because the
 * action may have succeeded although there was no response.
 */
export function bindToRecord<T extends object, P>(
  record: Pick<ShownRecord<T>, 'held' | 'refresh'>,
  part: (held: T) => P,
) {
  return (act: (part: P) => unknown) => async () => {
    try {
      if (record.held) await act(part(record.held))
    } catch (error) {
      if (error instanceof RequestError) void record.refresh()
      throw error
    }
  }
}
