import { ignoreTapsAtSamePoint } from '@/ui/accidentalTaps'
import { notify } from '../notify'
import { Abandoned, captureContext, currentScreen } from './context'
import type { FindOutcome, Outcome } from './findOutcome'
import { ConflictError, hasNoServiceResponse } from './requestError'

/*
 * Sends changes that have the option `findOutcome` but not `confirmResend`: most updates, and create requests whose
 * record can be looked up.
 * Remembers those without a response. Before the next attempt, the record is read to find out whether the change was
 * applied, so that nothing is changed twice.
 */

/** An update without a response, with a function that finds out whether it was applied. */
interface UnconfirmedUpdate {
  url: string
  body: string
  screen: number
  checkOutcome: () => Promise<Outcome<unknown> | undefined>
}

/**
 * All updates without a response since the last success. There may be several, because users edit their input and try
 * again while they are offline.
 */
let unconfirmedUpdates: UnconfirmedUpdate[] = []

/**
 * Sends an update. If this screen has already sent the same one without a response, reads the record first. If the
 * earlier update was applied, nothing is sent, and the record replaces the response.
 */
export async function sendUpdate<R>(
  { url, body }: Pick<UnconfirmedUpdate, 'url' | 'body'>,
  findOutcome: FindOutcome<R>,
  send: () => Promise<R>,
): Promise<R> {
  const [screen, isSameSession] = [currentScreen(), captureContext({})]
  const earlier = unconfirmedUpdates.find((one) => one.screen === screen && one.url === url && one.body === body)
  const outcome = await earlier?.checkOutcome()
  if (!isSameSession()) throw new Abandoned()
  if (outcome?.response) {
    unconfirmedUpdates = []
    outcome.show?.()
    return outcome.response as R
  }
  try {
    const reply = await send()
    unconfirmedUpdates = []
    return reply
  } catch (error) {
    // After a `ConflictError`, the outcome is known.
    if (hasNoServiceResponse(error) && !(error instanceof ConflictError)) {
      const others = unconfirmedUpdates.filter((one) => one !== earlier)
      unconfirmedUpdates = [...others, { url, body, screen, checkOutcome: () => findOutcome(error) }]
    }
    throw error
  }
}

/**
 * Resolves to true if an earlier update from this screen was applied, although no response arrived. The user is then
 * told that it has succeeded, and that their current attempt, which may have other values, has no effect.
 */
export async function notifyIfAlreadyApplied(urlPrefix = ''): Promise<boolean> {
  const earlier = unconfirmedUpdates.filter(
    ({ screen, url }) => screen === currentScreen() && url.startsWith(urlPrefix),
  )
  const outcomes = await Promise.all(earlier.map(({ checkOutcome }) => checkOutcome()))
  if (!outcomes.some((outcome) => outcome?.response)) return false
  unconfirmedUpdates = []
  notify('先前的提交已成功，本次未生效，请查看最新状态', 'info')
  return true
}

/**
 * Tells the user why their action had no effect. If the reason is their own earlier update, which was applied without a
 * response, tells them that instead.
 */
export async function notifyNoEffect(text: string, color: 'info' | 'error' = 'info', urlPrefix = ''): Promise<void> {
  ignoreTapsAtSamePoint()
  if (!(await notifyIfAlreadyApplied(urlPrefix))) notify(text, color)
}

/** Tells the user that the state of the record has changed, or that their own earlier update has succeeded. */
export function notifyConflict(): void {
  void notifyNoEffect('状态已变更，请查看最新状态')
}
