import { currentSession } from '../session'

/** Rejection of a question whose answer came too late to matter: nobody is told and nothing goes on. */
export class Abandoned extends Error {
  constructor() {
    super('nobody waits for this any more')
  }
}

/** The user has thought better of it: nothing was sent. */
export class Declined extends Abandoned {}

interface Question {
  /** False for what the user does and for what the whole session needs: they count wherever he is by then. */
  ofScreen?: boolean
  /** The place in the store that the answer is for, and which record is to stand there. */
  slot?: string
  record?: string
}

let screen = 0
const asked = new Map<string, string>()

/** Changes whenever the user goes to another screen. */
export function currentScreen(): number {
  return screen
}

export function leaveScreen(): void {
  screen += 1
}

/** Tells later whether the answer still counts: session and screen may be over, or another record current. */
export function waitFor({ ofScreen = false, slot, record = '' }: Question): () => boolean {
  const begun = { screen, session: currentSession() }
  if (slot) asked.set(slot, record)
  return () =>
    begun.session === currentSession() &&
    (!ofScreen || begun.screen === screen) &&
    (!slot || asked.get(slot) === record)
}
