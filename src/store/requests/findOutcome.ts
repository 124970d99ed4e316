import { matchesSent } from '@/util/matchesSent'
import { getCopy } from '@/util/values'
import type { RequestError } from './requestError'

/* Finds out whether a failed change was applied nevertheless, for the option `findOutcome` of `request`. */

/** What the current record tells about a change that failed. */
export interface Outcome<R> {
  /** Set if the change was applied. The request then succeeds with this response. */
  response?: R
  /**
   * True if the record has left the state that the user saw, and the service has not refused for another reason.
   * Ignored if there is a `response`.
   */
  hasConflict?: boolean
  /** Updates the record wherever it is displayed. */
  show?: () => void
}

/** If this resolves to undefined, the request fails with its original error. It must not have side effects. */
export type FindOutcome<R> = (error: RequestError) => Promise<Outcome<R> | undefined>

/** Options for reading a record in the background, even after the user has left the screen. No error is shown. */
export const SILENT_READ = { readOnly: true, forSession: true, tip: false } as const

/** The state of a record that no longer exists, for `to` and `stateOf` below. */
export const DELETED = 'gone'

/** Shorter than for other requests, because the user has already waited for the response to the change. */
const READ_TIMEOUT_MS = 10_000

interface TransitionCheck<R> {
  /** Reads the current record without showing an error. */
  read: () => Promise<R | undefined>
  stateOf: (record: R) => string | undefined
  /** The state of the record that the user sees. If it is undefined, no conflict is reported. */
  seen: string | undefined
  /** The state after the action; omit it if the action does not change the state. */
  to?: string
  /** The record that the user sees. Needed only for actions that do not change the state. */
  before?: R
  /** The fields that the action sets. They distinguish it from the same action of another user with other values. */
  sent?: object
  /**
   * Lists that the action sets. Needed only for actions that do not change the state: if one list is new and `sent`
   * matches, the update was applied. The other lists may differ, because services store lists differently, for example
   * without empty rows.
   */
  lists?: object[]
  /** Updates the record wherever it is displayed. */
  show?: (record: R) => void
}

/**
 * Finds out what a failed update means by reading the record again:
 * - The update was applied if the record has the new state and the values that were sent. If the action does not change
 *   the state, at least one of these values must be new, and the service must not have refused the update.
 * - It is a conflict if the record has left the state that the user saw, unless the service refused for another reason.
 * - Otherwise, or if the record cannot be read, the update has failed, and the user sees the error.
 */
export function findTransitionOutcome<R>(transition: TransitionCheck<R>): FindOutcome<{ data: R }> {
  // An action that does not change the state has no `to`.
  const { seen, to = seen, before, sent, lists = [], read, show, stateOf } = transition
  const previous = getCopy(before)
  const contains = (record: R, values?: object) => matchesSent(record, values, { all: true })

  function isApplied(current: R, { hasNoServiceResponse }: RequestError): boolean {
    if (stateOf(current) !== seen) {
      // If the service has refused the change, an earlier attempt or another user may already have made it. Then
      // compare strictly: a missing value only matches an empty one or zero.
      return stateOf(current) === to && matchesSent(current, sent, { all: !hasNoServiceResponse })
    }
    const keepsState = to === seen
    if (!keepsState || !hasNoServiceResponse || !previous) return false
    const areNew = (values?: object) => !contains(previous, values) && contains(current, values)
    return contains(current, sent) && [sent, ...lists].some(areNew)
  }

  return async (error) => {
    const current = await readInTime(read).catch(() => undefined)
    if (!current) return undefined
    // Services refuse a wrong state with messages that do not help the user. Report a conflict instead.
    const isAboutState = error.hasNoServiceResponse || error.isNotFound || /\bstate\b|状态/.test(error.serverMessage)
    return {
      response: isApplied(current, error) ? { data: current } : undefined,
      hasConflict: seen !== undefined && stateOf(current) !== seen && isAboutState,
      show: () => show?.(current),
    }
  }
}

/**
 * Finds out whether a change without a response was applied, if the state of a record cannot tell. `find` returns the
 * new record, or other data that only exists after the change, such as the new signature. A refusal needs no lookup.
 */
export function findOutcomeByLookup<R>(find: () => Promise<R | undefined>): FindOutcome<{ data: R }> {
  return async (error) => {
    const created = error.hasNoServiceResponse ? await readInTime(find).catch(() => undefined) : undefined
    return created && { response: { data: created } }
  }
}

/** Resolves to undefined if reading the record takes too long. */
export function readInTime<R>(read: () => Promise<R | undefined>): Promise<R | undefined> {
  const timeout = new Promise<undefined>((resolve) => setTimeout(resolve, READ_TIMEOUT_MS))
  return Promise.race([read(), timeout])
}
