import { tell } from '../tell'
import { RequestError } from './requestError'

/** The record has left the state in which the user had it before him: there is nothing left to send, and he knows. */
export class MovedOn extends RequestError {}

interface Move<R> {
  /** What is done to which record, such as the address that does it. */
  act: string
  /** The state in which the user has the record before him. */
  seen: string | undefined
  /** Asks for the record as it stands now, and tells nobody of a failure. */
  read: () => Promise<{ reply: R; state: string }>
  /** The state that the act leads to. */
  to?: string
  /** True for an act that is the same whoever does it. */
  isPlain?: boolean
}

/** Acts whose answer was lost: they may have been done all the same. */
const unanswered = new Set<string>()

/**
 * What a request that moves a record on makes of its failure. A record that already stands where it was to go answers
 * in place of the service; one that somebody else has moved on meanwhile ends the act.
 */
export function settleMove<R>({ act, seen, read, to, isPlain = false }: Move<R>) {
  return async (error: RequestError): Promise<R | undefined> => {
    if (error.isUnanswered) unanswered.add(act)
    const now = await read().catch(() => undefined)
    if (!now || now.state === seen) return undefined
    const isOurs = unanswered.delete(act) || isPlain
    if (now.state === to && isOurs) return now.reply
    if (seen === undefined) return undefined
    tellMovedOn()
    throw new MovedOn(error.message, error.prefix, error.response)
  }
}

export function tellMovedOn(): void {
  tell('状态已变更，请查看最新状态', 'info')
}

/** For acts that lead on also when the record has moved on: `act.catch(orMovedOn)` gives nothing then. */
export function orMovedOn(error: unknown): undefined {
  if (!(error instanceof MovedOn)) throw error
}
