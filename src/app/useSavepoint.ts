import { onScopeDispose, type Ref } from 'vue'
import { tell } from '@/store/tell'

interface Part<T> {
  /** What the user would have to do again; undefined while he has done nothing. */
  read: () => T | undefined
  /** Fills it in again, while the screen is being set up. */
  restore: (kept: T) => void
}

const parts = new Map<string, () => unknown>()
/** What was filled in when the last client ended, until the parts of the screen take it back. */
let kept: Record<string, unknown> = {}
let isTold = false

/**
 * Lets what the user fills in here outlive the client, which phones may end while their camera is open. Forms and
 * pictures do this by themselves.
 */
export function useSavepoint<T>(name: string, { read, restore }: Part<T>): void {
  let key = name
  for (let next = 2; parts.has(key); next += 1) key = `${name} ${next}`
  parts.set(key, read)
  onScopeDispose(() => parts.delete(key), true)

  const { [key]: mine, ...others } = kept
  if (mine === undefined) return
  kept = others
  // Comes first, because a part may have more to say.
  if (!isTold) tell('已恢复您未提交的内容', 'success')
  isTold = true
  restore(mine as T)
}

/** The same for values beside a form's fields, such as its step; they are kept once something is filled in. */
export function useKeptRefs(name: string, refs: Record<string, Ref>, isFilled: () => boolean): void {
  useSavepoint<Record<string, unknown>>(name, {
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
  isTold = false
}
