import { currentSession } from '../session/session'

/* Who still waits for an answer: the screen that has asked, the session, or nobody in particular. */

/** Rejects a request whose answer came too late to matter: nothing is shown, and nothing continues. */
export class Abandoned extends Error {
  constructor() {
    super('nobody waits for this any more')
  }
}

/** The user has decided against it, so nothing was sent. */
export class Cancelled extends Abandoned {}

interface ContextOptions {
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
const latestRecords = new Map<string, string>()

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
export function captureContext({ ofScreen = false, slot, record = '' }: ContextOptions): () => boolean {
  const begun = { screen, session: currentSession() }
  if (slot) latestRecords.set(slot, record)
  return () =>
    begun.session === currentSession() &&
    (!ofScreen || begun.screen === screen) &&
    (!slot || latestRecords.get(slot) === record)
}
