import { currentSession } from '@/store/session'

export interface Kept<T> {
  get: () => T | undefined
  set: (value: T) => void
}

/** What a screen finds again when the user comes back to it; the next session begins without. */
export function keepForSession<T>(): Kept<T> {
  let kept: { value: T; of: number } | undefined
  return {
    get: () => (kept?.of === currentSession() ? kept.value : undefined),
    set: (value) => void (kept = { value, of: currentSession() }),
  }
}
