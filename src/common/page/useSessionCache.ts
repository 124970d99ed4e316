import { computed, shallowRef, type Ref } from 'vue'
import { countAcceptedChanges } from '@/store/requests/inFlight'
import { currentSession } from '@/store/session/session'

/** What screens have left for their next visit, by name. */
const kept = new Map<string, { value: unknown; of: unknown }>()

/**
 * Stamps what the user's own deeds change, those whose requests have this prefix: after the next one, it is no longer shown
 * before it is read again.
 */
export const untilNextChange = (prefix: string) => () => `${currentSession()} ${countAcceptedChanges(prefix)}`

/** A value that the next visit to a screen begins with, until the session ends. */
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
