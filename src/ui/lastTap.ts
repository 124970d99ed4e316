/** The shortest time in which people notice something new under their finger, read it and tap it. */
export const READING_TIME_MS = 800

/** What a tap would hit. */
export interface Target {
  control: Element | null
  /** The same element may show another record, or ask another question. */
  meaning: string
}

/** The last tap that had an effect. */
export interface LastTap {
  x: number
  y: number
  target: Target
  /** What is at this point now, since when, and how long it must stay there before a tap on it counts. */
  shown: Target
  shownSince: number
  requiredTime: number
  /** A change that is being sent because of this tap. */
  pendingChange?: Promise<unknown>
}

/** The taps are recorded in accidentalTaps.ts. This file is separate, because the login page loads it. */
export let lastTap: LastTap | undefined

export function setLastTap(tap: LastTap): void {
  lastTap = tap
}

/** Call this when the user goes back with a key: the next tap is meant for what they see then. */
export function forgetLastTap(): void {
  lastTap = undefined
}

/**
 * Ignores further taps at the same point until the user has had time to read why the last one had no effect. Otherwise, a
 * second tap on the same button would accept changes that they have not seen.
 */
export function requireReadingTime(): void {
  if (!lastTap) return
  lastTap.target = { control: null, meaning: 'no effect' }
  lastTap.shownSince = performance.now()
  lastTap.requiredTime = READING_TIME_MS
}

/**
 * Call this for each change that is sent. Until it ends, the user may tap again because nothing seems to happen. So what
 * is at the same point now counts as new until then.
 */
export function waitForResult(change: Promise<unknown>): void {
  const tap = lastTap
  if (!tap) return
  tap.pendingChange = change
  const end = () => {
    if (tap.pendingChange !== change) return
    tap.pendingChange = undefined
    tap.shownSince = performance.now()
  }
  change.then(end, end)
}
