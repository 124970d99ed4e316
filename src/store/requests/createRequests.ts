import { askUser } from '@/ui/alert'
import { notify } from '../notify'
import { Abandoned, Cancelled, captureContext, currentScreen } from './context'
import { readInTime, type FindOutcome } from './findOutcome'
import { hasNoServiceResponse, RequestError } from './requestError'
import { getServerTimes } from './serverTime'
import { showTips } from './tips'

/*
 * Sends create requests, which have the option `confirmResend`. If such a request gets no response, the service may have
 * received it. `findSimilar` then looks for the new record. If this is impossible, the user must confirm before the request
 * is sent again, so that nothing is created twice.
 */

/** The questions to the user before a create request without a response is sent again. */
export const CONFIRM_RESEND = '上次提交没有收到回复，可能已经提交，是否再次提交?'
export const CONFIRM_REORDER = '上次下单没有收到回复，订单可能已经提交，是否再次下单?'
/** The question if the earlier request has succeeded, but the user has edited the input since, or opened a new form. */
export const CONFIRM_ANOTHER = '上次提交已经成功，是否再提交一次?'

/** A record that the service may have created for a request. */
export interface SimilarRecord {
  createTime?: string
  /** Whether it has the same content as the request. Another user may have changed it since. */
  isSame: boolean
}

/** Returns the newest records about the same subject as the body of a create request, also those created before. */
export type FindSimilar = (body: object) => Promise<SimilarRecord[]>

/** A create request that the service may have received, although no response has arrived. */
export interface UnconfirmedCreate {
  url: string
  body: string
  /** The text that asks the user whether to send it again. */
  question: string
  /** It is `notApplied` until it is sent, and after a refusal. */
  status: 'notApplied' | 'inFlight' | 'noResponse'
  /** Whether the service may still be working on the request, so that its record may appear later. */
  isDelayed?: boolean
  /** The estimates of the server's time when it was sent; see `getServerTimes`. */
  sentAt?: number[]
  /**
   * The screen that sent this request. The next request from this screen to the same URL counts as a repetition, even
   * if the user has edited the input. Undefined after an edited repetition has succeeded: from then on, only a request
   * with the same input counts as a repetition.
   */
  screen?: number
}

/** Replaces the missing response to a request that was applied. Callers that pass `findSimilar` ignore the response. */
const APPLIED = {}

const unconfirmedCreates = new Set<UnconfirmedCreate>()

/**
 * Sends a create request, unless the service has already applied an earlier attempt with the same input. `send` gets a
 * function that finds out after a failure whether this attempt was applied.
 */
export async function sendCreate<T>(
  { url, body, question }: Pick<UnconfirmedCreate, 'url' | 'body' | 'question'>,
  findSimilar: FindSimilar | undefined,
  send: (attempt: UnconfirmedCreate, findCreated: FindOutcome<T>) => Promise<T>,
): Promise<T> {
  const screen = currentScreen()
  const attempt: UnconfirmedCreate = { url, body, question, screen, status: 'notApplied' }
  const hasSameInput = (earlier: UnconfirmedCreate) => earlier.body === body
  const mayHaveBeenEdited = (earlier: UnconfirmedCreate) => earlier.status === 'noResponse' && earlier.screen === screen
  const earlierAttempts = [...unconfirmedCreates].filter(
    (earlier) => earlier.url === url && (hasSameInput(earlier) || mayHaveBeenEdited(earlier)),
  )
  unconfirmedCreates.add(attempt)
  try {
    if (await isRepetition(attempt, earlierAttempts, findSimilar)) return APPLIED as T
    // A request that is sent while the device is offline cannot reach the service.
    if (!navigator.onLine) unconfirmedCreates.delete(attempt)
    attempt.sentAt = getServerTimes()
    const reply = await send(attempt, async (error) => {
      const outcome = error.hasNoServiceResponse && (await lookUp(attempt, findSimilar).catch(() => 'unknown'))
      return outcome === 'created' ? { response: APPLIED as T } : undefined
    })
    for (const earlier of earlierAttempts) {
      if (hasSameInput(earlier)) unconfirmedCreates.delete(earlier)
      else earlier.screen = undefined
    }
    return reply
  } catch (error) {
    if (attempt.status === 'inFlight' && hasNoServiceResponse(error)) {
      attempt.status = 'noResponse'
      attempt.isDelayed = error.response?.status === 504 || error.message.startsWith('timeout')
    }
    throw error
  } finally {
    if (attempt.status !== 'noResponse') unconfirmedCreates.delete(attempt)
  }
}

/**
 * Returns whether the service has already applied this request. If it has applied another one, or if that is unknown, the
 * user must confirm that they want to create something else.
 */
async function isRepetition(
  { body, screen }: UnconfirmedCreate,
  earlierAttempts: UnconfirmedCreate[],
  findSimilar?: FindSimilar,
): Promise<boolean> {
  const [isSameSession, isSameScreen] = [captureContext({}), captureContext({ ofScreen: true })]
  const outcomes = await Promise.all(
    earlierAttempts.map((earlier) => lookUp(earlier, findSimilar).catch(failWithoutConnection)),
  )
  if (!isSameSession()) throw new Abandoned()
  const created = earlierAttempts.filter((_, index) => outcomes[index] === 'created')
  const unknown = earlierAttempts.filter((_, index) => outcomes[index] === 'unknown')
  const isSame = created.some((earlier) => earlier.body === body && earlier.screen === screen)
  const question = created.length ? CONFIRM_ANOTHER : unknown[0]?.question
  if (!isSame && question) {
    if (!isSameScreen()) notify('您离开时还在核对上次提交的结果，本次没有提交', 'info')
    if (!isSameScreen() || !(await askUser('提示', question, { yes: '是', no: '否' }))) throw new Cancelled()
  }
  for (const earlier of earlierAttempts) if (!unknown.includes(earlier)) unconfirmedCreates.delete(earlier)
  return isSame
}

/** Finds out whether the service has created a record for this request. */
async function lookUp(
  { body, status, sentAt = [], isDelayed }: UnconfirmedCreate,
  findSimilar?: FindSimilar,
): Promise<'created' | 'notCreated' | 'unknown'> {
  const records = findSimilar && (await readInTime(() => findSimilar(JSON.parse(body) as object)))
  if (!records || !sentAt.length) return 'unknown'
  const isLaterThan = (record: SimilarRecord) => (time: number) => Date.parse(record.createTime ?? '') > time
  const newRecords = records.filter((record) => sentAt.every(isLaterThan(record)))
  if (newRecords.some(({ isSame }) => isSame)) return 'created'
  // Another user may have changed the new record, or the user may have created the same before.
  const mayBeNew =
    newRecords.length > 0 ||
    records.some((record) => record.isSame && (!record.createTime || sentAt.some(isLaterThan(record))))
  return mayBeNew || isDelayed || status !== 'noResponse' ? 'unknown' : 'notCreated'
}

/** Without a connection, another attempt would fail, too. Ends it here, so that its outcome is certain. */
function failWithoutConnection(error: unknown): 'unknown' {
  if (!(error instanceof RequestError)) throw error
  if (error.message !== 'Network Error') return 'unknown'
  showTips(undefined, error)
  throw error
}

/** Returns the create requests from the current screen that may have succeeded, including those in flight. */
export function getUnconfirmedCreates(): UnconfirmedCreate[] {
  return [...unconfirmedCreates].filter(({ screen, status }) => screen === currentScreen() && status !== 'notApplied')
}

/** Restores the requests that were saved in a draft, as if the current screen had sent them. */
export function restoreUnconfirmedCreates(saved: UnconfirmedCreate[]): void {
  for (const attempt of saved) {
    const isDelayed = attempt.isDelayed || attempt.status === 'inFlight'
    unconfirmedCreates.add({ ...attempt, screen: currentScreen(), status: 'noResponse', isDelayed })
  }
}
