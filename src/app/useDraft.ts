import { onScopeDispose, type Ref } from 'vue'
import { notify } from '@/store/notify'
import { isSendingChange } from '@/store/requests/inFlight'
import { askUser } from '@/ui/alert'

/** The texts of the question before the user's input is discarded. */
export interface DiscardQuestion {
  title?: string
  message?: string
}

interface DraftPart<T> {
  /** Returns the value to save; undefined if there is none. */
  read: () => T | undefined
  /** Whether the value contains input of the user. By default, any value does. */
  isFilled?: () => boolean
  /**
   * Returns the question to ask before going back discards the value, or undefined if none is needed. By default, the
   * app asks if the value contains input.
   */
  discardQuestion?: () => DiscardQuestion | undefined
  /** Restores the saved value, usually while the screen is being set up. */
  restore: (value: T) => void
}

interface RegisteredPart extends Required<Omit<DraftPart<unknown>, 'restore'>> {
  /** Restores the value of the draft, if it contains one for this part. */
  takeOver: () => void
}

const parts = new Map<string, RegisteredPart>()
/** The values of a restored draft, until the parts of the screen take them over. */
let restoredValues: Record<string, unknown> = {}
let hasNotified = false

/**
 * Adds a value to the draft of the screen, so that it survives a restart of the app: phones may stop the app while the
 * camera is open. Once any part contains input, all parts of the screen are saved, and going back asks the user before it
 * discards them. `useForm` already calls this function for its values.
 */
export function useDraft<T>(
  name: string,
  {
    read,
    isFilled = () => read() !== undefined,
    discardQuestion = () => (isFilled() ? {} : undefined),
    restore,
  }: DraftPart<T>,
): void {
  let key = name
  for (let next = 2; parts.has(key); next += 1) key = `${name} ${next}`
  parts.set(key, { read, isFilled, discardQuestion, takeOver })
  onScopeDispose(() => parts.delete(key), true)
  takeOver()

  function takeOver() {
    const { [key]: value, ...others } = restoredValues
    if (value === undefined) return
    restoredValues = others
    // Notify first, because `restore` may show a message of its own.
    if (!hasNotified) notify('已恢复您未提交的内容', 'success')
    hasNotified = true
    restore(value as T)
  }
}

/**
 * Like `useDraft`, for several refs, such as the current step of a form. Without `isFilled`, they are saved only if
 * another part contains input.
 */
export function useDraftRefs(
  name: string,
  refs: Record<string, Ref>,
  isFilled = () => false,
  discardQuestion?: DraftPart<unknown>['discardQuestion'],
): void {
  useDraft<Record<string, unknown>>(name, {
    read: () => Object.fromEntries(Object.entries(refs).map(([key, { value }]) => [key, value])),
    isFilled,
    discardQuestion,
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

/** Provides the values of a draft to the screen that opens next. Unless `isSilent` is set, the user sees a message. */
export function restoreDraftParts(values: Record<string, unknown>, { isSilent = false } = {}): void {
  restoredValues = values
  hasNotified = isSilent
}

/** Like `restoreDraftParts`, for a screen that is already open. */
export function restoreOpenParts(values: Record<string, unknown>): void {
  restoreDraftParts(values)
  for (const { takeOver } of parts.values()) takeOver()
}

/** The number of times that the user has gone back on a screen with input. */
let withdrawals = 0
export const countWithdrawals = () => withdrawals

/**
 * Asks the user before `discard`, which leaves the screen or clears its input, loses that input. Calls `discard` if they
 * agree. Input that is still being checked is withdrawn at once. Returns false if no question is needed.
 */
export function askBeforeDiscard(discard: () => void): boolean {
  const questions = [...parts.values()].map(({ discardQuestion }) => discardQuestion())
  // Restored values that no part has taken over yet belong to a form that is still loading.
  const question = Object.keys(restoredValues).length ? {} : questions.find(Boolean)
  const isSending = isSendingChange()
  if (question && isSending) notify('正在提交，请稍后查看结果', 'info')
  if (!question || isSending) return false
  withdrawals += 1
  const { title = '放弃填写?', message = '已填写的内容不会保存' } = question
  const answer = askUser(title, message, { yes: '放弃', no: '继续填写', danger: true })
  void answer.then((isConfirmed) => isConfirmed && discard())
  return true
}

/** Runs `discard`, which leaves the screen or clears its input. If that loses input, the user must agree first. */
export function confirmDiscard(discard: () => void): void {
  if (!askBeforeDiscard(discard)) discard()
}
