import { matchesSent } from '@/util/matchesSent'
import { askUser } from '@/ui/alert'
import { getCopy } from '@/util/values'
import { notify } from '../notify'
import { hasNoServiceResponse, RequestError } from './requestError'
import { Abandoned, currentScreen, Cancelled, captureContext } from './context'

/*
 * What has become of a thing whose answer was lost: its user is asked before something new is sent again, and a record
 * tells whether it has been changed.
 */

/** Questions before something is sent again whose last answer was lost. */
export const CONFIRM_RESEND = '上次提交没有收到回复，可能已经提交，是否再次提交?'
export const CONFIRM_REORDER = '上次下单没有收到回复，订单可能已经提交，是否再次下单?'

/** Something new that was sent. */
interface UnconfirmedCreate {
  url: string
  body: string
  /** Asked before it is sent again. */
  question: string
  /** The user has said yes to that for the next try. */
  isConfirmed?: boolean
  /** Where it was sent, until an answer has come there: whoever only changes his words is asked, too. */
  screen?: number
  /** False while its answer may still come. */
  hasNoResponse: boolean
  /** True from the moment of a refusal, before it may end the sign-in. */
  isRefused?: boolean
}

/** All that may have arrived without an answer. */
const unconfirmedCreates = new Set<UnconfirmedCreate>()

/** Keeps the user from making something twice: while an earlier try is in doubt, he is asked before it goes out again. */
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
  // What a phone sends while it is offline arrives nowhere.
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
 * Asks whoever has sent something new from this screen, and got no answer, whether it may go out again. For those who then
 * read a record first: nothing can be asked after that.
 */
export async function confirmEarlierCreates(
  earlier = getUnconfirmedCreates().filter(({ hasNoResponse }) => hasNoResponse),
): Promise<boolean> {
  const open = earlier.filter(({ isConfirmed }) => !isConfirmed)
  if (open[0] && !(await askUser('提示', open[0].question, { yes: '是', no: '否' }))) return false
  for (const one of open) one.isConfirmed = true
  return true
}

/** What may have arrived from the current screen, also what is still under way. */
export function getUnconfirmedCreates(): UnconfirmedCreate[] {
  return [...unconfirmedCreates].filter(({ screen, isRefused }) => screen === currentScreen() && !isRefused)
}

/** Asks on the current screen about what an earlier client has sent from it. */
export function restoreUnconfirmedCreates(held: UnconfirmedCreate[]): void {
  for (const one of held) unconfirmedCreates.add({ ...one, screen: currentScreen(), hasNoResponse: true })
}

/** What a look at its record tells about a change. */
export interface Outcome<R> {
  /** It has arrived, and this stands in for its answer. */
  answer?: R
  /** The record has left the state that the user saw. If that is not his own doing, there is nothing left to send. */
  hasConflict?: boolean
  /** Shows the record as it was found, wherever it is in view. */
  show?: () => void
}

/** Looks what has become of a change after its failure. It only looks: `request` shows and tells what it has found. */
export type FindOutcome<R> = (error: RequestError) => Promise<Outcome<R> | undefined>

/** A change that nobody has answered, and how to look whether it has arrived. */
interface UnconfirmedUpdate extends Pick<UnconfirmedCreate, 'url' | 'body'> {
  screen: number
  look: () => Promise<Outcome<unknown> | undefined>
}

/** All since the last answer: on a dead line, people correct and try again several times. */
let unconfirmedUpdates: UnconfirmedUpdate[] = []

/** Sends a change. If the same one got no answer before, its record first tells whether it has arrived. */
export async function sendUpdate<R>(
  { url, body }: Pick<UnconfirmedCreate, 'url' | 'body'>,
  findOutcome: FindOutcome<R>,
  send: () => Promise<R>,
): Promise<R> {
  const [screen, isSignedIn] = [currentScreen(), captureContext({})]
  const same = unconfirmedUpdates.find((one) => one.screen === screen && one.url === url && one.body === body)
  const earlier = await same?.look()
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
        { url, body, screen, look: () => findOutcome(error) },
      ]
    throw error
  }
}

/**
 * Whether a try from this screen has arrived after all, though nobody answered it. Then its user reads so, once; what he has
 * tapped now may be something else.
 */
export async function notifyIfApplied(address = ''): Promise<boolean> {
  const own = unconfirmedUpdates.filter(({ screen, url }) => screen === currentScreen() && url.startsWith(address))
  const found = await Promise.all(own.map(({ look }) => look()))
  if (!found.some((one) => one?.answer)) return false
  unconfirmedUpdates = []
  notify('先前的提交已成功，本次未生效，请查看最新状态', 'info')
  return true
}

/** Says that a record is no longer as its user knew it, unless that is the work of his own last try. */
export async function notifyChange(words: string, color: 'info' | 'error' = 'info', address = ''): Promise<void> {
  if (!(await notifyIfApplied(address))) notify(words, color)
}

/** Ends an act whose record somebody else has moved on. The user has been told. */
export class ConflictError extends RequestError {}

/** Options for reading a record behind the user's back: on any screen, and without a message after a failure. */
export const SILENT_READ = { readOnly: true, forSession: true, tip: false } as const

/** The state of a record that is no longer there. */
export const DELETED = 'gone'

interface TransitionCheck<R> {
  /** The record's state as the user sees it. */
  seen: string | undefined
  /** The state that the act leads to, if it is another one. */
  to?: string
  /** For an act that may leave the state as it is: the record as the user sees it. */
  before?: R
  /** What the record says once this user's act has arrived; a colleague may have given it other values. */
  sent?: object
  /** What he has sent besides: services keep lists in ways of their own, such as without empty rows. */
  lists?: object[]
  /** Reads the record as it is now, without showing a failure. */
  read: () => Promise<R | undefined>
  /** Shows it wherever it is in view. */
  show?: (record: R) => void
  stateOf: (record: R) => string | undefined
}

/**
 * Decides what it means when a request that changes a record fails. Only a record that has the new state, with all that
 * the user sent, stands in for the answer; if the state stays, the record must not have said so before. Unless the record
 * has moved on otherwise, all else is a failure, in the service's own words.
 */
export function findTransitionOutcome<R>(move: TransitionCheck<R>): FindOutcome<{ data: R }> {
  const { seen, to = seen, before, sent, lists = [], read, show, stateOf } = move
  const known = getCopy(before)
  const saysAll = (record: R | undefined, part?: object) => matchesSent(record, part, { all: true })

  function isDone(now: R, error: RequestError): boolean {
    // After a refusal, only a record that says it all can have been made so by an earlier try, or by the same wish.
    if (stateOf(now) !== seen)
      return stateOf(now) === to && matchesSent(now, sent, { all: !error.hasNoServiceResponse })
    const mayTell = error.hasNoServiceResponse && to === seen && known && saysAll(now, sent)
    return Boolean(mayTell) && [sent, ...lists].some((part) => !saysAll(known, part) && saysAll(now, part))
  }

  return async (error) => {
    const now = await Promise.race([read().catch(() => undefined), resolveAfterTimeout()])
    if (!now) return undefined
    // A service speaks of the state in words for programmers, or for another act.
    const isAboutState = error.hasNoServiceResponse || error.isNotFound || /\bstate\b|状态/.test(error.serverMessage)
    return {
      answer: isDone(now, error) ? { data: now } : undefined,
      hasConflict: seen !== undefined && stateOf(now) !== seen && isAboutState,
      show: () => show?.(now),
    }
  }
}

/** On a dead line the user has waited long enough for the first answer. */
function resolveAfterTimeout(): Promise<undefined> {
  return new Promise((end) => setTimeout(end, 10_000))
}

export function notifyConflict(): void {
  void notifyChange('状态已变更，请查看最新状态')
}

/** For actions that also continue after a `ConflictError`: `act.catch(ignoreConflict)` resolves to undefined then. */
export function ignoreConflict(error: unknown): undefined {
  if (!(error instanceof ConflictError)) throw error
}

/** The same after any failure. Where nobody waits for the answer any more, nothing continues. */
export function ignoreFailure(error: unknown): undefined {
  if (!(error instanceof RequestError)) throw error
}

/** Looks up whether something new has arrived, once its answer is lost. A refusal is never looked up. */
export function findCreateOutcome<R>(find: () => Promise<R | undefined>): FindOutcome<{ data: R }> {
  return async (error) => {
    const found = error.hasNoServiceResponse
      ? await Promise.race([find().catch(() => undefined), resolveAfterTimeout()])
      : undefined
    return found && { answer: { data: found } }
  }
}
