import { matchesSent } from '@/util/matchesSent'
import { askUser } from '@/ui/alert'
import { getCopy } from '@/util/values'
import { notify } from '../notify'
import { hasNoServiceResponse, RequestError } from './requestError'
import { Abandoned, currentScreen, Cancelled, captureContext } from './context'

/*
 * Handles requests without a response, whose outcome is unknown:
 * - A create request is sent again only after the user has confirmed it, so that nothing is created twice.
 * - After an update, the record is read again to find out whether the update was applied.
 */

/** The questions to the user before a create request without a response is sent again. */
export const CONFIRM_RESEND = '上次提交没有收到回复，可能已经提交，是否再次提交?'
export const CONFIRM_REORDER = '上次下单没有收到回复，订单可能已经提交，是否再次下单?'

/** A create request that the service may have received. */
interface UnconfirmedCreate {
  url: string
  body: string
  /** The text that asks the user whether to send it again. */
  question: string
  /** True if the user has agreed to the next attempt. */
  isConfirmed?: boolean
  /** The screen that sent it. Until a later request from there succeeds, the user must also confirm edited input. */
  screen?: number
  /** False while the request is in flight. */
  hasNoResponse: boolean
  /**
   * True as soon as the service refuses it. If that ends the session, the saved draft does not include this request.
   */
  isRefused?: boolean
}

/** Create requests that may have succeeded, although no response has arrived. */
const unconfirmedCreates = new Set<UnconfirmedCreate>()

/**
 * Sends a create request. If an earlier attempt may have succeeded, the user must confirm first, so that nothing is
 * created twice.
 */
export async function sendCreate<T>(
  { url, body }: Pick<UnconfirmedCreate, 'url' | 'body'>,
  question: string,
  send: (sent: Pick<UnconfirmedCreate, 'isRefused'>) => Promise<T>,
): Promise<T> {
  const screen = currentScreen()
  const sent: UnconfirmedCreate = { url, body, question, screen, hasNoResponse: false }
  const isSame = (one: UnconfirmedCreate) => one.body === body || (one.hasNoResponse && one.screen === screen)
  const earlier = [...unconfirmedCreates].filter((one) => one.url === url && isSame(one))
  if (earlier.length && !(await confirmEarlierCreates(earlier))) throw new Cancelled()
  for (const one of earlier) one.isConfirmed = false
  // A request sent while offline cannot reach the service.
  if (navigator.onLine) unconfirmedCreates.add(sent)
  try {
    const reply = await send(sent)
    for (const one of earlier) {
      if (one.body === body) unconfirmedCreates.delete(one)
      else one.screen = undefined
    }
    return reply
  } catch (error) {
    sent.hasNoResponse = hasNoServiceResponse(error)
    throw error
  } finally {
    if (!sent.hasNoResponse) unconfirmedCreates.delete(sent)
  }
}

/**
 * Asks the user whether create requests without a response may be sent again; by default those of the current screen.
 * Call this before reading a record that the request depends on: the record may change while a dialog is open.
 */
export async function confirmEarlierCreates(
  earlier = getUnconfirmedCreates().filter(({ hasNoResponse }) => hasNoResponse),
): Promise<boolean> {
  const open = earlier.filter(({ isConfirmed }) => !isConfirmed)
  if (open[0] && !(await askUser('提示', open[0].question, { yes: '是', no: '否' }))) return false
  for (const one of open) one.isConfirmed = true
  return true
}

/** Returns the create requests from the current screen that may have succeeded, including those in flight. */
export function getUnconfirmedCreates(): UnconfirmedCreate[] {
  return [...unconfirmedCreates].filter(({ screen, isRefused }) => screen === currentScreen() && !isRefused)
}

/** Restores the requests that were saved in a draft, as if the current screen had sent them. */
export function restoreUnconfirmedCreates(held: UnconfirmedCreate[]): void {
  for (const one of held) unconfirmedCreates.add({ ...one, screen: currentScreen(), hasNoResponse: true })
}

/** What the current record tells about an update that failed. */
export interface Outcome<R> {
  /** Set if the update was applied. It replaces the missing response. */
  answer?: R
  /** True if the record has left the state that the user saw. Without an `answer`, another user has changed it. */
  hasConflict?: boolean
  /** Updates the record wherever it is displayed. */
  show?: () => void
}

/** Finds out whether a failed request was applied nevertheless. It has no side effects: `request` informs the user. */
export type FindOutcome<R> = (error: RequestError) => Promise<Outcome<R> | undefined>

/** An update without a response, with a function that finds out whether it was applied. */
interface UnconfirmedUpdate extends Pick<UnconfirmedCreate, 'url' | 'body'> {
  screen: number
  checkOutcome: () => Promise<Outcome<unknown> | undefined>
}

/** All updates without a response since the last success. While offline, users edit their input and retry. */
let unconfirmedUpdates: UnconfirmedUpdate[] = []

/** Sends an update. If the same update got no response before, first finds out whether that attempt was applied. */
export async function sendUpdate<R>(
  { url, body }: Pick<UnconfirmedCreate, 'url' | 'body'>,
  findOutcome: FindOutcome<R>,
  send: () => Promise<R>,
): Promise<R> {
  const [screen, isSignedIn] = [currentScreen(), captureContext({})]
  const same = unconfirmedUpdates.find((one) => one.screen === screen && one.url === url && one.body === body)
  const earlier = await same?.checkOutcome()
  if (!isSignedIn()) throw new Abandoned()
  if (earlier?.answer) {
    unconfirmedUpdates = []
    earlier.show?.()
    return earlier.answer as R
  }
  try {
    const reply = await send()
    unconfirmedUpdates = []
    return reply
  } catch (error) {
    const hasNoResponse = hasNoServiceResponse(error) && !(error instanceof ConflictError)
    if (hasNoResponse)
      unconfirmedUpdates = [
        ...unconfirmedUpdates.filter((one) => one !== same),
        { url, body, screen, checkOutcome: () => findOutcome(error) },
      ]
    throw error
  }
}

/**
 * Resolves to true if an earlier update from this screen was applied, although no response arrived. The user is told so
 * once, and that the current attempt had no effect, because it may be a different one.
 */
export async function notifyIfApplied(address = ''): Promise<boolean> {
  const own = unconfirmedUpdates.filter(({ screen, url }) => screen === currentScreen() && url.startsWith(address))
  const found = await Promise.all(own.map(({ checkOutcome }) => checkOutcome()))
  if (!found.some((one) => one?.answer)) return false
  unconfirmedUpdates = []
  notify('先前的提交已成功，本次未生效，请查看最新状态', 'info')
  return true
}

/** Tells the user that the record has changed, unless their own previous attempt changed it. */
export async function notifyChange(words: string, color: 'info' | 'error' = 'info', address = ''): Promise<void> {
  if (!(await notifyIfApplied(address))) notify(words, color)
}

/** Rejects an action because another user has changed the state of the record. The user has already been told. */
export class ConflictError extends RequestError {}

/** Options for reading a record in the background: the response counts on any screen, and no error is shown. */
export const SILENT_READ = { readOnly: true, forSession: true, tip: false } as const

/** Stands for the state of a record that no longer exists. */
export const DELETED = 'gone'

interface TransitionCheck<R> {
  /** The state that the user sees. */
  seen: string | undefined
  /** The state after the action; omit it if the action does not change the state. */
  to?: string
  /** The record that the user sees. Needed only for actions that do not change the state. */
  before?: R
  /** The fields that the action sets. They distinguish it from the same action of another user with other values. */
  sent?: object
  /** Lists that the action sets. Services store lists differently, for example without empty rows. */
  lists?: object[]
  /** Reads the current record without showing an error. */
  read: () => Promise<R | undefined>
  /** Updates the record wherever it is displayed. */
  show?: (record: R) => void
  stateOf: (record: R) => string | undefined
}

/**
 * Finds out what a failed update means by reading the record again:
 * - The update was applied if the record has the new state and the values that were sent. If the action does not change
 *   the state, at least one of these values must be new.
 * - It is a conflict if the record has left the state that the user saw, unless the service refused for another reason.
 * - Otherwise it is a failure, and the user sees the service's message.
 */
export function findTransitionOutcome<R>(transition: TransitionCheck<R>): FindOutcome<{ data: R }> {
  const { seen, to = seen, before, sent, lists = [], read, show, stateOf } = transition
  const known = getCopy(before)
  const saysAll = (record: R | undefined, part?: object) => matchesSent(record, part, { all: true })

  function isDone(now: R, error: RequestError): boolean {
    // After a refusal, all values must match. Then an earlier attempt or another user has already made the same change.
    if (stateOf(now) !== seen)
      return stateOf(now) === to && matchesSent(now, sent, { all: !error.hasNoServiceResponse })
    const mayTell = error.hasNoServiceResponse && to === seen && known && saysAll(now, sent)
    return Boolean(mayTell) && [sent, ...lists].some((part) => !saysAll(known, part) && saysAll(now, part))
  }

  return async (error) => {
    const now = await Promise.race([read().catch(() => undefined), resolveAfterTimeout()])
    if (!now) return undefined
    // Services refuse a wrong state with messages that do not help the user. Report a conflict instead.
    const isAboutState = error.hasNoServiceResponse || error.isNotFound || /\bstate\b|状态/.test(error.serverMessage)
    return {
      answer: isDone(now, error) ? { data: now } : undefined,
      hasConflict: seen !== undefined && stateOf(now) !== seen && isAboutState,
      show: () => show?.(now),
    }
  }
}

/** Limits the time for reading the record, because the user has already waited for the first response. */
function resolveAfterTimeout(): Promise<undefined> {
  return new Promise((end) => setTimeout(end, 10_000))
}

export function notifyConflict(): void {
  void notifyChange('状态已变更，请查看最新状态')
}

/** Lets the caller continue after a `ConflictError`: `action.catch(ignoreConflict)` then resolves to undefined. */
export function ignoreConflict(error: unknown): undefined {
  if (!(error instanceof ConflictError)) throw error
}

/** Lets the caller continue after any failed request, but not if the response no longer matters (`Abandoned`). */
export function ignoreFailure(error: unknown): undefined {
  if (!(error instanceof RequestError)) throw error
}

/** Looks for the new record after a create request without a response. A refusal needs no lookup. */
export function findCreateOutcome<R>(find: () => Promise<R | undefined>): FindOutcome<{ data: R }> {
  return async (error) => {
    const found = error.hasNoServiceResponse
      ? await Promise.race([find().catch(() => undefined), resolveAfterTimeout()])
      : undefined
    return found && { answer: { data: found } }
  }
}
