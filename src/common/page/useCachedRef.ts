import { computed, shallowRef, type Ref } from 'vue'
import { countAcceptedChanges } from '@/store/requests/inFlight'
import { currentSession } from '@/store/session/session'

/** The cached values by name, each with the version for which it was saved. */
const cache = new Map<string, { value: unknown; version: unknown }>()

/**
 * Creates a `getVersion` for data that the user's own changes affect. The cached value expires when the service accepts
 * the next change whose request has one of these prefixes, such as "pump:".
 */
export const untilNextChange =
  (...prefixes: string[]) =>
  () =>
    [currentSession(), ...prefixes.map(countAcceptedChanges)].join(' ')

/**
 * Returns a ref whose value is still there when the user comes back to the screen. The value expires when the result of
 * `getVersion` changes; by default, when the session ends.
 */
export function useCachedRef<T>(name: string, getVersion: () => unknown = currentSession): Ref<T | undefined> {
  const cached = cache.get(name)
  const value = shallowRef(cached && cached.version === getVersion() ? (cached.value as T) : undefined)
  return computed({
    get: () => value.value,
    set(newValue) {
      value.value = newValue
      if (newValue !== undefined) cache.set(name, { value: newValue, version: getVersion() })
    },
  })
}
