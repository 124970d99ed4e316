import { shallowRef, watch, type ShallowRef } from 'vue'
import { currentSession } from '@/store/session'
import { dayFromToday } from '@/util/dateUtil'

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

/** The same for figures that are named after a day, which also end with it. */
export function keepForDay<T>(): Kept<T> {
  return keepForSession(() => `${currentSession()} ${dayFromToday()}`)
}

/** The same for a value that changes while the screen is open. */
export function useKept<T>(kept: Kept<T>): ShallowRef<T | undefined> {
  const value = shallowRef(kept.get())
  watch(value, (news) => news !== undefined && kept.set(news), { flush: 'sync' })
  return value
}
