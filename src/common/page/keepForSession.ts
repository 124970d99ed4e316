import { shallowRef, watch, type ShallowRef } from 'vue'
import { currentSession } from '@/store/session/session'

export interface Kept<T> {
  get: () => T | undefined
  set: (value: T) => void
}

/** Keeps a screen's value for the next visit, until the session ends. */
export function keepForSession<T>(stamp: () => unknown = currentSession): Kept<T> {
  let kept: { value: T; of: unknown } | undefined
  return {
    get: () => (kept && kept.of === stamp() ? kept.value : undefined),
    set: (value) => void (kept = { value, of: stamp() }),
  }
}

/** The same for a value that changes while the screen is open. */
export function useKept<T>(kept: Kept<T>): ShallowRef<T | undefined> {
  const value = shallowRef(kept.get())
  watch(value, (news) => news !== undefined && kept.set(news), { flush: 'sync' })
  return value
}
