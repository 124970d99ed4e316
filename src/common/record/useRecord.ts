import { computed, onScopeDispose, ref } from 'vue'
import { RequestError } from '@/store/requests/requestError'
import { afterActions } from '@/store/requests/underWay'
import { Abandoned } from '@/store/requests/wanted'
import { DebugLog } from '@/util/debugLog'
import { LoadState } from '../list/usePagedList'

interface RecordSource<T extends object, K extends object> {
  /** Brings the record into the store; the store tells the user of a failure. */
  load: () => Promise<unknown>
  /** The record as the store has it; nothing while that is another one or not there. */
  held: () => T | undefined
  /** What the list before already told of it: in view until the record itself is there. */
  known?: () => K | undefined
}

export interface ShownRecord<T extends object, K extends object = T> {
  /** What can be acted on. */
  readonly held: T | undefined
  /** What is in view: after a failed refresh still the record of before. */
  readonly shown: T | K | undefined
  readonly state: LoadState
  refresh: () => Promise<boolean>
}

/** The record of a detail screen, loaded when the screen opens and again whenever it is pulled down. */
export function useRecord<T extends object, K extends object = T>(source: RecordSource<T, K>): ShownRecord<T, K> {
  const held = computed(source.held)
  const last = computed<T | undefined>((before) => held.value ?? before)
  const state = ref<LoadState>(LoadState.loading)
  const shown = computed(() => last.value ?? source.known?.())
  let newest = 0
  let left = false
  onScopeDispose(() => (left = true))

  async function refresh(): Promise<boolean> {
    // What the user did may end when he looks at another record, in whose place this one must not come.
    if (left) return false
    const mine = ++newest
    state.value = LoadState.loading
    try {
      await source.load()
    } catch (error) {
      if (!(error instanceof Abandoned)) DebugLog.log(error)
    }
    // An older load has nothing to say about a newer one.
    if (mine === newest) state.value = held.value ? LoadState.finished : LoadState.failed
    return held.value !== undefined
  }
  void refresh()
  // What the last screen is still changing may be this record.
  afterActions(refresh)

  return {
    get held() {
      return held.value
    },
    get shown() {
      return shown.value
    },
    get state() {
      return state.value
    },
    refresh,
  }
}

/**
 * Binds actions to a part of the record: nothing happens once the store has lost it, though it is still in view. One
 * that fails shows how the record stands: somebody else may have changed it, or only the answer was lost.
 */
export function onHeld<T extends object, K extends keyof T>(record: Pick<ShownRecord<T>, 'held' | 'refresh'>, part: K) {
  return (act: (held: T[K]) => unknown) => async () => {
    try {
      if (record.held) await act(record.held[part])
    } catch (error) {
      if (error instanceof RequestError) await record.refresh()
      throw error
    }
  }
}
