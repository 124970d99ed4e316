import { computed, shallowRef, type Ref } from 'vue'
import { countAcceptedChanges } from '@/store/requests/inFlight'
import { currentSession } from '@/store/session/session'

/** Values that screens keep for their next visit, by name. */
const kept = new Map<string, { value: unknown; of: unknown }>()

/**
 * Creates a `stamp` for data that the user's own changes affect. The cached value expires when the service accepts the
 * next change whose request has this prefix.
 */
export const untilNextChange = (prefix: string) => () => `${currentSession()} ${countAcceptedChanges(prefix)}`

/**
 * Returns a value that is kept for the next visit to a screen. It expires when the result of `stamp` changes, by
 * default with the session.
 */
export function useSessionCache<T>(name: string, stamp: () => unknown = currentSession): Ref<T | undefined> {
  const last = kept.get(name)
  const value = shallowRef(last && last.of === stamp() ? (last.value as T) : undefined)
  return computed({
    get: () => value.value,
    set(news) {
      value.value = news
      if (news !== undefined) kept.set(name, { value: news, of: stamp() })
    },
  })
}
