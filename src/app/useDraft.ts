import { onScopeDispose, type Ref } from 'vue'
import { notify } from '@/store/notify'

interface Part<T> {
  /** What comes back to the screen; undefined if there is nothing. */
  read: () => T | undefined
  /** Whether the user would have to do something again; by default if there is anything to read. */
  isFilled?: () => boolean
  /** Fills it in again, while the screen is being set up. */
  restore: (kept: T) => void
}

const parts = new Map<string, Required<Pick<Part<unknown>, 'read' | 'isFilled'>>>()
/** What was filled in when the last client ended, until the parts of the screen take it back. */
let kept: Record<string, unknown> = {}
let hasNotified = false

/**
 * Lets what the user fills in here outlive the client, which phones may end while their camera is open: once anything is
 * filled in, all parts of the screen are kept. Forms and pictures do this by themselves.
 */
export function useDraft<T>(name: string, { read, isFilled = () => read() !== undefined, restore }: Part<T>): void {
  let key = name
  for (let next = 2; parts.has(key); next += 1) key = `${name} ${next}`
  parts.set(key, { read, isFilled })
  onScopeDispose(() => parts.delete(key), true)

  const { [key]: mine, ...others } = kept
  if (mine === undefined) return
  kept = others
  // Comes first, because a part may have more to say.
  if (!hasNotified) notify('已恢复您未提交的内容', 'success')
  hasNotified = true
  restore(mine as T)
}

/** The same for values beside a form's fields, such as its step. Without `isFilled`, they are only kept along with those. */
export function useDraftRefs(name: string, refs: Record<string, Ref>, isFilled = () => false): void {
  useDraft<Record<string, unknown>>(name, {
    read: () => Object.fromEntries(Object.entries(refs).map(([key, { value }]) => [key, value])),
    isFilled,
    restore: (kept) => Object.entries(refs).forEach(([key, ref]) => (ref.value = kept[key])),
  })
}

/** Everything on the screen, if anything is filled in, and what no part has taken back yet. */
export function readDraftParts(): Record<string, unknown> {
  const present = [...parts]
  if (!present.some(([, { isFilled }]) => isFilled())) return kept
  return { ...kept, ...Object.fromEntries(present.map(([key, { read }]) => [key, read()])) }
}

/** Keeps what was filled in for the screen that opens next. */
export function restoreDraftParts(saved: Record<string, unknown>): void {
  kept = saved
  hasNotified = false
}
