import { onScopeDispose, type Ref } from 'vue'
import { notify } from '@/store/notify'

interface DraftPart<T> {
  /** Returns the value to save; undefined if there is none. */
  read: () => T | undefined
  /** Whether the value contains input of the user. By default, any value does. */
  isFilled?: () => boolean
  /** Restores the saved value while the screen is being set up. */
  restore: (value: T) => void
}

const parts = new Map<string, Required<Pick<DraftPart<unknown>, 'read' | 'isFilled'>>>()
/** The values of a restored draft, until the parts of the screen take them over. */
let restoredValues: Record<string, unknown> = {}
let hasNotified = false

/**
 * Adds a value to the draft of the screen, so that it survives a restart of the app: phones may stop the app while the
 * camera is open. Once any part contains input, all parts of the screen are saved. `useForm` already calls this function
 * for its values, unless its option `isInDialog` is set.
 */
export function useDraft<T>(
  name: string,
  { read, isFilled = () => read() !== undefined, restore }: DraftPart<T>,
): void {
  let key = name
  for (let next = 2; parts.has(key); next += 1) key = `${name} ${next}`
  parts.set(key, { read, isFilled })
  onScopeDispose(() => parts.delete(key), true)

  const { [key]: value, ...others } = restoredValues
  if (value === undefined) return
  restoredValues = others
  // Notify first, because `restore` may show a message of its own.
  if (!hasNotified) notify('已恢复您未提交的内容', 'success')
  hasNotified = true
  restore(value as T)
}

/**
 * Like `useDraft`, for several refs, such as the current step of a form. Without `isFilled`, they are saved only if
 * another part contains input.
 */
export function useDraftRefs(name: string, refs: Record<string, Ref>, isFilled = () => false): void {
  useDraft<Record<string, unknown>>(name, {
    read: () => Object.fromEntries(Object.entries(refs).map(([key, { value }]) => [key, value])),
    isFilled,
    restore: (values) => Object.entries(refs).forEach(([key, ref]) => (ref.value = values[key])),
  })
}

/**
 * Returns the values to save: those of all parts if any part contains input, and restored values that no part has taken
 * over yet.
 */
export function readDraftParts(): Record<string, unknown> {
  const current = [...parts]
  if (!current.some(([, { isFilled }]) => isFilled())) return restoredValues
  return { ...restoredValues, ...Object.fromEntries(current.map(([key, { read }]) => [key, read()])) }
}

/** Provides the values of a draft to the screen that opens next. */
export function restoreDraftParts(values: Record<string, unknown>): void {
  restoredValues = values
  hasNotified = false
}
