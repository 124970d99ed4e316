import { agrees } from '@/util/agrees'
import { askUser } from '@/util/alert'
import { tell } from '../tell'
import { RequestError } from './requestError'
import { currentScreen, Declined } from './waiting'

/*
 * What the user has sent: what is still under way, what something new is asked about after a lost answer, and how a
 * record tells what has become of it.
 */

const actions = new Set<Promise<unknown>>()
const requests = new Set<Promise<unknown>>()

/** Keeps track of a user's action until it has ended, even if he has left the screen. */
export function followAction(action: Promise<unknown>): void {
  const end = () => actions.delete(action)
  actions.add(action)
  action.then(end, end)
}

/** Keeps track of a request that changes something, whatever action it belongs to. */
export function followRequest(request: Promise<unknown>): void {
  const end = () => requests.delete(request)
  requests.add(request)
  request.then(end, end)
  followAction(request)
}

/** Resolves when nothing is being sent. The action that waits for this may still be running itself. */
export async function allSent(): Promise<void> {
  while (requests.size) {
    await Promise.allSettled(requests)
    // A report follows its pictures at once.
    await new Promise((go) => setTimeout(go))
  }
}

/** Whether an action of the user is still running. */
export function isActing(): boolean {
  return actions.size > 0
}

/** Calls `next` when running actions have ended, for a screen that shows what they change. */
export function afterActions(next: () => unknown): void {
  let isDue = false
  // A button's action and the request inside it end together, and count as one change.
  function follow(): void {
    if (isDue) return
    isDue = true
    setTimeout(() => {
      isDue = false
      next()
    })
  }
  for (const action of actions) action.then(follow, follow)
}

/** Questions before something is sent again whose last answer was lost. */
export const SENT_BEFORE = '上次提交没有收到回复，可能已经提交，是否再次提交?'
export const BOOKED_BEFORE = '上次下单没有收到回复，订单可能已经提交，是否再次下单?'

interface Attempt {
  url: string
  /** What is to be created. */
  body: string
  /** What the user is asked when an earlier try may have arrived. */
  question: string
}

/** What was sent, and the screen from which. */
interface Sent {
  screen: number
  body: string
}

/** By address: what is still waiting for its answer, and what has lost it. */
const waiting = new Map<string, Sent>()
const unanswered = new Map<string, Sent>()

/** Keeps the user from creating something twice: after a lost answer, he is asked before it is sent again. */
export async function createOnce<T>(attempt: Attempt, send: () => Promise<T>): Promise<T> {
  const { url, body, question } = attempt
  const sent = { screen: currentScreen(), body }
  const last = unanswered.get(url)
  const isSame = last && (last.screen === sent.screen || last.body === body)
  if (isSame && !(await askUser('提示', question, { yes: '是', no: '否' }))) throw new Declined()
  // What a phone sends while it is offline arrives nowhere.
  const leaves = navigator.onLine
  if (leaves) waiting.set(url, sent)
  try {
    const reply = await send()
    // What was sent from another screen stays in doubt.
    if (isSame) unanswered.delete(url)
    return reply
  } catch (error) {
    // A refusal says nothing about an earlier try.
    if (leaves && error instanceof RequestError && error.isUnanswered) unanswered.set(url, sent)
    throw error
  } finally {
    waiting.delete(url)
  }
}

/** What may have arrived from the current screen, by address. With `isAnswered`, nothing is under way any more. */
export function heldDoubts({ isAnswered }: { isAnswered: boolean }): Record<string, string> {
  const all = [...unanswered, ...(isAnswered ? [] : waiting)]
  return Object.fromEntries(
    all.filter(([, { screen }]) => screen === currentScreen()).map(([url, { body }]) => [url, body]),
  )
}

/** Asks on the current screen about what an earlier client has sent from it. */
export function giveBackDoubts(doubts: Record<string, string>): void {
  for (const [url, body] of Object.entries(doubts)) unanswered.set(url, { screen: currentScreen(), body })
}

/** Somebody else has changed the record's state, so there is nothing left to send. The user has been told. */
export class MovedOn extends RequestError {}

/** Options for reading a record behind the user's back: on any screen, and without a message after a failure. */
export const QUIETLY = { asks: true, forSession: true, tip: false } as const

/** The state of a record that is no longer there. */
export const GONE = 'gone'

interface Move<R> {
  /** The record's state as the user sees it. */
  seen: string | undefined
  /** The state that the act leads to. */
  to?: string
  /** What the record says once this user's act has arrived; a colleague may have given it other values. */
  sent?: object
  /** Reads the record as it is now, without showing a failure, and shows it wherever it is in view. */
  read: () => Promise<R | undefined>
  stateOf: (record: R) => string | undefined
}

/**
 * Decides what it means when a request that changes a record's state fails. Only a record that has the new state, with
 * all that the user sent, stands in for the answer. If the record has moved on otherwise, the user is told and the act
 * ends. All else is a failure, in the service's own words.
 */
export function settleMove<R>({ seen, to, sent, read, stateOf }: Move<R>) {
  return async (error: RequestError): Promise<{ data: R } | undefined> => {
    const now = await Promise.race([read().catch(() => undefined), patience()])
    if (!now || stateOf(now) === seen) return undefined
    // After a refusal, only a record that says it all can have been made so by an earlier try, or by the same wish.
    if (stateOf(now) === to && agrees(now, sent, { all: !error.isUnanswered })) return { data: now }
    // A service speaks of the state in words for programmers, or for another act.
    const isAboutState = error.isUnanswered || error.isMissing || /\bstate\b|状态/.test(error.serverMessage)
    if (seen === undefined || !isAboutState) return undefined
    tellMovedOn()
    throw new MovedOn(error.message, error.prefix, error.response)
  }
}

/** On a dead line the user has waited long enough for the first answer. */
function patience(): Promise<undefined> {
  return new Promise((end) => setTimeout(end, 10_000))
}

export function tellMovedOn(): void {
  tell('状态已变更，请查看最新状态', 'info')
}

/** For actions that also continue after a `MovedOn`: `act.catch(orMovedOn)` resolves to undefined then. */
export function orMovedOn(error: unknown): undefined {
  if (!(error instanceof MovedOn)) throw error
}

/** Looks up whether something new has arrived, once its answer is lost. A refusal is never looked up. */
export function lookUpNew<R>(find: () => Promise<R | undefined>) {
  return async (error: RequestError): Promise<{ data: R } | undefined> => {
    const found = error.isUnanswered ? await Promise.race([find().catch(() => undefined), patience()]) : undefined
    return found && { data: found }
  }
}
