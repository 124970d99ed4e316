import { onScopeDispose, type Ref } from 'vue'

interface Part<T> {
  /** What the user would have to do again; nothing while he has done nothing. */
  read: () => T | undefined
  /** Takes it back, at once. */
  restore: (kept: T) => void
}

/** Of a part that waits for the phone's camera or another app. */
export const OUT = 'out of the client'

const parts = new Map<string, () => unknown>()
/** What a client that has ended was filled in with, until the part of the screen is there that takes it. */
let kept: Record<string, unknown> = {}

/**
 * What the user fills in on this part of a screen outlives the client, which phones end while their camera is open.
 * Forms and pictures do this by themselves. Tells whether something came back.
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

/** The same for what belongs to a form beside its fields, such as its step, once something is filled in. */
export function useKeptRefs(name: string, refs: Record<string, Ref>, isFilled: () => boolean): boolean {
  return useSavepoint<Record<string, unknown>>(name, {
    read: () =>
      isFilled() ? Object.fromEntries(Object.entries(refs).map(([key, { value }]) => [key, value])) : undefined,
    restore: (kept) => Object.entries(refs).forEach(([key, ref]) => (ref.value = kept[key])),
  })
}

/** All that the screen is filled in with. */
export function readParts(): Record<string, unknown> {
  const filled = [...parts].map(([key, read]) => [key, read()]).filter(([, value]) => value !== undefined)
  return { ...kept, ...Object.fromEntries(filled) }
}

/** For the screen that opens next. */
export function handParts(saved: Record<string, unknown>): void {
  kept = saved
}
