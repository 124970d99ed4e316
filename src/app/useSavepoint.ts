import { onScopeDispose, type Ref } from 'vue'

interface Part<T> {
  /** What the user would have to do again; undefined while he has done nothing. */
  read: () => T | undefined
  /** Fills it in again, while the screen is being set up. */
  restore: (kept: T) => void
}

/** Kept for a part that waits for the phone's camera or another app. */
export const OUT = 'out of the client'

const parts = new Map<string, () => unknown>()
/** What was filled in when the last client ended, until the parts of the screen take it back. */
let kept: Record<string, unknown> = {}

/**
 * Lets what the user fills in here outlive the client, which phones may end while their camera is open. Forms and
 * pictures do this by themselves. Returns whether something was restored.
 */
export function useSavepoint<T>(name: string, { read, restore }: Part<T>): boolean {
  let key = name
  for (let next = 2; parts.has(key); next += 1) key = `${name} ${next}`
  parts.set(key, read)
  onScopeDispose(() => parts.delete(key), true)

  const { [key]: mine, ...others } = kept
  if (mine === undefined) return false
  kept = others
  restore(mine as T)
  return true
}

/** The same for values beside a form's fields, such as its step; they are kept once something is filled in. */
export function useKeptRefs(name: string, refs: Record<string, Ref>, isFilled: () => boolean): boolean {
  return useSavepoint<Record<string, unknown>>(name, {
    read: () =>
      isFilled() ? Object.fromEntries(Object.entries(refs).map(([key, { value }]) => [key, value])) : undefined,
    restore: (kept) => Object.entries(refs).forEach(([key, ref]) => (ref.value = kept[key])),
  })
}

/** Everything that is filled in on the screen. */
export function readParts(): Record<string, unknown> {
  const filled = [...parts].map(([key, read]) => [key, read()]).filter(([, value]) => value !== undefined)
  return { ...kept, ...Object.fromEntries(filled) }
}

/** Keeps what was filled in for the screen that opens next. */
export function handParts(saved: Record<string, unknown>): void {
  kept = saved
}
