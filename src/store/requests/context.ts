import { currentSession } from '../session/session'

/* Decides whether a response still matters. The user may have left the screen, signed out or opened another record. */

/**
 * Rejects a request or another operation whose result no longer matters. The code that awaits it stops. This error is
 * never shown.
 */
export class Abandoned extends Error {
  constructor() {
    super('the response no longer matters')
  }
}

/** Rejects a request or another operation that the user or the caller has cancelled. */
export class Cancelled extends Abandoned {}

interface ContextOptions {
  /**
   * True if the response matters only while the current screen is open. Omit it for the response to a change, and for
   * data that the whole session needs.
   */
  ofScreen?: boolean
  /**
   * The field of a store that the response fills. The response no longer matters once another `record` has been
   * requested for the same field.
   */
  slot?: string
  record?: string
}

let screen = 0
const latestRecords = new Map<string, string>()

/** Returns a number that changes whenever the user opens another screen. */
export function currentScreen(): number {
  return screen
}

export function leaveScreen(): void {
  screen += 1
}

/**
 * Returns a function that tells later whether something that starts now still matters, usually the response to a
 * request. It returns false after the session has ended, after the user has left the screen (`ofScreen`), or after
 * another record has been requested for the same `slot`.
 */
export function captureContext({ ofScreen = false, slot, record = '' }: ContextOptions): () => boolean {
  const start = { screen, session: currentSession() }
  if (slot) latestRecords.set(slot, record)
  return () =>
    start.session === currentSession() &&
    (!ofScreen || start.screen === screen) &&
    (!slot || latestRecords.get(slot) === record)
}
