import { computed, onScopeDispose, proxyRefs, ref, shallowRef } from 'vue'
import { hasNoServiceResponse, RequestError } from '@/store/requests/requestError'
import { onActionsFinished } from '@/store/requests/inFlight'
import { Abandoned } from '@/store/requests/context'
import { DebugLog } from '@/util/debugLog'
import { LoadState } from '../page/loadState'
import { MINUTE, useTimedRefresh } from '../page/useTimedRefresh'

interface RecordSource<T extends object, K extends object> {
  /** Loads the record into the store, which tells the user of a failure. */
  load: () => Promise<unknown>
  /** The record in the store; undefined if it is missing or another one. */
  held: () => T | undefined
  /** What the previous list knew of the record; shown until the record itself is there. */
  known?: () => K | undefined
}

export interface ShownRecord<T extends object, K extends object = T> {
  /** The present record, on which the user can act. */
  readonly held: T | undefined
  /** The record in view; after a failed refresh, this is still the old one. */
  readonly shown: T | K | undefined
  readonly state: LoadState
  /** The record as the user knew it when his decision was held back, because it says something else now. */
  former?: T
  /** Loads the record again, and resolves to whether it is there as it is now. */
  refresh: () => Promise<boolean>
}

/** The record of a detail screen, loaded when the screen opens and again whenever it is pulled down. */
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
  // A record that is there stays until its user asks for news: he may be about to decide on it.
  void useTimedRefresh(refresh, MINUTE, () => isLost && !held.value)()
  // An action started on the last screen may still change this record.
  onActionsFinished(refresh)

  return proxyRefs({ held, shown, state, former, refresh })
}

/**
 * Binds actions to a part of the record. They do nothing once the store has lost the record, even if it is still in
 * view. If an action fails, the record is loaded again, because somebody else may have changed it, or only the answer
 * was lost.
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
