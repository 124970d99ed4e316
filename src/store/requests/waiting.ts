import { currentSession } from '../session'

/* Who still waits for an answer: the screen that has asked, the session, or nobody in particular. */

/** Rejects a request whose answer came too late to matter: nothing is shown, and nothing continues. */
export class Abandoned extends Error {
  constructor() {
    super('nobody waits for this any more')
  }
}

/** The user has decided against it, so nothing was sent. */
export class Declined extends Abandoned {}

interface Question {
  /**
   * True if the answer matters only on the current screen. What the user does, or the whole session needs, counts
   * anywhere.
   */
  ofScreen?: boolean
  /** The place in the store that the answer fills, and the record that it should hold. */
  slot?: string
  record?: string
}

let screen = 0
const asked = new Map<string, string>()

/** Changes whenever the user opens another screen. */
export function currentScreen(): number {
  return screen
}

export function leaveScreen(): void {
  screen += 1
}

/**
 * Returns a check for later: the answer counts unless the session or the screen has ended, or another record is wanted.
 */
export function waitFor({ ofScreen = false, slot, record = '' }: Question): () => boolean {
  const begun = { screen, session: currentSession() }
  if (slot) asked.set(slot, record)
  return () =>
    begun.session === currentSession() &&
    (!ofScreen || begun.screen === screen) &&
    (!slot || asked.get(slot) === record)
}

let unasked = false

/**
 * Starts something that the user has not asked for, such as a check for new messages: it never takes him elsewhere. The
 * browser must have called for it, such as by a timer, because all else that runs in the same task counts the same.
 */
export function asUnasked<T>(begin: () => T): T {
  goOnAs(true)
  return begin()
}

/** Called with an answer: all that follows it at once counts as begun like the question. */
export function goOnAs(isUnasked: boolean): void {
  unasked = isUnasked
  if (isUnasked) setTimeout(() => (unasked = false))
}

/** Waits for what another task has begun, and goes on as before: a tap may wait for a poll. */
export async function joinOther<T>(other: Promise<T>): Promise<T> {
  const before = unasked
  try {
    return await other
  } finally {
    goOnAs(before)
  }
}

/** Whether the user has not asked for what runs now. */
export function isUnasked(): boolean {
  return unasked
}
