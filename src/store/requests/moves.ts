import { tell } from '../tell'
import { RequestError } from './requestError'

/** Somebody else has changed the record's state, so there is nothing left to send. The user has been told. */
export class MovedOn extends RequestError {}

/** Options for reading a record behind the user's back: on any screen, and without a message after a failure. */
export const QUIETLY = { asks: true, forSession: true, tip: false } as const

interface Move<R> {
  /** Names the action and its record, for example by the address of the request. */
  act: string
  /** The record's state as the user sees it. */
  seen: string | undefined
  /** Reads the record's present state, without showing a failure. */
  read: () => Promise<{ reply: R; state: string }>
  /** The state that the act leads to. */
  to?: string
  /** True if it makes no difference who has done it. */
  isPlain?: boolean
}

/** Actions whose answer was lost: they may have succeeded all the same. */
const unanswered = new Set<string>()

/**
 * Decides what it means when a request that changes a record's state fails. If the record has the new state after all,
 * it stands in for the answer. If somebody else has changed the state, the user is told and the action ends.
 */
export function settleMove<R>({ act, seen, read, to, isPlain = false }: Move<R>) {
  return async (error: RequestError): Promise<R | undefined> => {
    if (error.isUnanswered) unanswered.add(act)
    const now = await Promise.race([read().catch(() => undefined), patience()])
    if (!now || now.state === seen) return undefined
    const isOurs = unanswered.delete(act) || isPlain
    if (now.state === to && isOurs) return now.reply
    if (seen === undefined) return undefined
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
