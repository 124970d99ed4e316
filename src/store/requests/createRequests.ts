import { askUser } from '@/ui/alert'
import { IsoDateUtil } from '@/util/isoDateUtil'
import { notify } from '../notify'
import { Abandoned, Cancelled, captureContext, currentScreen } from './context'
import { readInTime, type FindOutcome } from './findOutcome'
import { hasNoServiceResponse, ignoreFailure, RequestError } from './requestError'
import { showTips } from './tips'

/*
 * Sends create requests, which have the option `confirmResend`, and prevents that something is created twice. If there is
 * no response, the service may have received the request. The app then looks for the new record, at once and before the
 * next attempt. If it can't tell whether the record exists, the user decides.
 */

/** The questions to the user before a create request without a response is sent again. */
export const CONFIRM_RESEND = '上次提交没有收到回复，可能已经提交，是否再次提交?'
export const CONFIRM_REORDER = '上次下单没有收到回复，订单可能已经提交，是否再次下单?'

/** After this time, the same input is no retry: the user may want to create the same once more. */
const RETRY_PERIOD_MS = 10 * 60_000

/** A record that the service may have created for a request. */
export interface SimilarRecord {
  createTime?: string
  /** Whether it has the same content as the request. Another user may have changed it since. */
  isSame: boolean
  /** Tells the user what was created, and how to change it. */
  description: string
}

/**
 * Returns the records about the same subject as the body of a create request, the newest first. Leaves out cancelled ones,
 * because the user may create the same again.
 */
export type FindSimilar = (body: object) => Promise<SimilarRecord[]>

/** A create request that the service may have received, although no response has arrived. */
export interface UnconfirmedCreate {
  url: string
  body: string
  /** The screen that sent it. The next request from there to the same URL may be a retry with edited input. */
  screen: number
  /**
   * The latest `createTime` in any response before this request was sent. The new record has a later one. The phone's
   * clock can't tell that, because it may be wrong.
   */
  latestCreateTime: number
  /** The phone's time when it was sent. */
  sentAt: number
  /**
   * - `inFlight`: the app is waiting for the response.
   * - `delayed`: the request timed out. The service may still be working on it, so its record may appear later.
   * - `failed`: there was no response for another reason. If the service has received the request, the record exists.
   */
  status: 'inFlight' | 'delayed' | 'failed'
}

interface CreateRequest {
  url: string
  body: string
  /** The text that asks the user whether to send it again. */
  question: string
  findSimilar?: FindSimilar
}

/** The user has declined to create another record, because their earlier request has succeeded. */
export class AlreadyCreated extends Cancelled {}

/** Replaces the missing response. Callers can't read it, because requests with `findSimilar` have no response type. */
const CREATED = {}

const unconfirmedCreates = new Set<UnconfirmedCreate>()
/** Requests that will be sent if no earlier attempt has succeeded. Another screen may send the same meanwhile. */
const waitingCreates = new Set<UnconfirmedCreate>()
let latestCreateTime = 0

/**
 * Sends a create request, unless an earlier attempt has already succeeded. `send` gets a function that finds out after a
 * failure whether the record was created nevertheless.
 */
export async function sendCreate<R>(
  request: CreateRequest,
  send: (attempt: UnconfirmedCreate, findCreated: FindOutcome<R>) => Promise<R>,
): Promise<R> {
  const { url, body, findSimilar } = request
  const screen = currentScreen()
  const mayBeEdited = (earlier: UnconfirmedCreate) => earlier.screen === screen && earlier.status !== 'inFlight'
  const earlierAttempts = [...unconfirmedCreates, ...waitingCreates].filter(
    (earlier) => earlier.url === url && (earlier.body === body || mayBeEdited(earlier)),
  )
  const attempt: UnconfirmedCreate = { url, body, screen, latestCreateTime, sentAt: Date.now(), status: 'inFlight' }
  waitingCreates.add(attempt)
  let isCreated = false
  try {
    for (const earlier of earlierAttempts) isCreated ||= await isAlreadyCreated(request, earlier, screen)
  } finally {
    waitingCreates.delete(attempt)
  }
  // Forget them, because their outcome is known, or the user wants another record.
  earlierAttempts.forEach(removeUnconfirmedCreate)
  if (isCreated) return CREATED as R

  Object.assign(attempt, { latestCreateTime, sentAt: Date.now() })
  try {
    const reply = await send(attempt, async (error) => {
      const result = error.hasNoServiceResponse ? await lookUp(attempt, findSimilar).catch(() => undefined) : undefined
      return result?.outcome === 'created' ? { response: CREATED as R } : undefined
    })
    removeUnconfirmedCreate(attempt)
    return reply
  } catch (error) {
    if (!hasNoServiceResponse(error)) removeUnconfirmedCreate(attempt)
    else attempt.status = error.response?.status === 504 || error.message.startsWith('timeout') ? 'delayed' : 'failed'
    throw error
  }
}

/** Call this when a create request is sent. If the device is offline, the request can't reach the service. */
export function addUnconfirmedCreate(attempt: UnconfirmedCreate): void {
  if (navigator.onLine) unconfirmedCreates.add(attempt)
}

/** Call this when the outcome of a create request is known. */
export function removeUnconfirmedCreate(attempt: UnconfirmedCreate): void {
  unconfirmedCreates.delete(attempt)
}

/**
 * Returns whether an earlier attempt has created what the user wants. If it has created something else, or if that is
 * unknown, the user must confirm that they want another record.
 */
async function isAlreadyCreated(
  { body, question, findSimilar }: CreateRequest,
  earlier: UnconfirmedCreate,
  screen: number,
): Promise<boolean> {
  const isSameSession = captureContext({})
  const result = await lookUp(earlier, findSimilar).catch(showError)
  if (!isSameSession()) throw new Abandoned()
  const isRetry = earlier.body === body && Date.now() - earlier.sentAt < RETRY_PERIOD_MS
  if (result.outcome === 'created' && isRetry) return true
  if (result.outcome !== 'notCreated') await confirmAnother(question, result, screen)
  return false
}

/** Asks the user whether to create another record. Throws if they decline, or if they have left the screen. */
async function confirmAnother(question: string, { outcome, record }: LookupResult, screen: number): Promise<void> {
  const time = IsoDateUtil.time2NoYearLocalTimeMinute(record?.createTime)
  const result = record && `上次提交${outcome === 'created' ? '' : '可能'}已经成功：${time} ${record.description}。`
  if (screen !== currentScreen()) notify(`${result ?? '您离开时还在核对上次提交的结果，'}本次没有提交`, 'info')
  else if (await askUser('提示', result ? `${result}是否另外再提交一份?` : question, { yes: '是', no: '否' })) return
  throw outcome === 'created' ? new AlreadyCreated() : new Cancelled()
}

interface LookupResult {
  outcome: 'created' | 'notCreated' | 'unknown'
  /** The record that was created. If the outcome is unknown, the one that may be it. */
  record?: SimilarRecord
}

/** Looks for the record of a create request without a response. Throws if there is no connection. */
async function lookUp({ body, status, ...attempt }: UnconfirmedCreate, find?: FindSimilar): Promise<LookupResult> {
  const records = find && (await readInTime(() => find(JSON.parse(body) as object)).catch(ignoreUnlessOffline))
  if (!records) return { outcome: 'unknown' }
  const getTime = ({ createTime }: SimilarRecord) => Date.parse(createTime ?? '')
  const isNew = (record: SimilarRecord) => !(getTime(record) <= attempt.latestCreateTime)
  const isNear = (record: SimilarRecord) => Math.abs(getTime(record) - attempt.sentAt) < RETRY_PERIOD_MS
  // A new record with other content may be the one, because another user may have changed it. An old one with the same
  // content may be it if the clocks of the services differ.
  const record = records.find((one) => one.isSame && (isNew(one) || isNear(one))) ?? records.find(isNew)
  if (record?.isSame && isNew(record) && isNear(record)) return { outcome: 'created', record }
  return { outcome: record || status !== 'failed' ? 'unknown' : 'notCreated', record }
}

/** Lets the caller continue after a failed lookup, unless there is no connection. The next attempt would fail, too. */
function ignoreUnlessOffline(error: unknown): undefined {
  if (error instanceof RequestError && error.message === 'Network Error') throw error
  return ignoreFailure(error)
}

function showError(error: unknown): never {
  if (error instanceof RequestError) showTips(undefined, error)
  throw error
}

/** Call this with each response, because its `data` may contain records. */
export function trackCreateTimes(response: unknown): void {
  const { data } = (response ?? {}) as { data?: unknown }
  for (const record of [data].flat()) {
    const createTime = Date.parse((record as { createTime?: string } | null | undefined)?.createTime ?? '')
    if (createTime > latestCreateTime) latestCreateTime = createTime
  }
}

/** Returns the create requests from a screen that may have succeeded, including those in flight. */
export function getUnconfirmedCreates(screen = currentScreen()): UnconfirmedCreate[] {
  return [...unconfirmedCreates].filter((attempt) => attempt.screen === screen)
}

/** Restores the requests that were saved in a draft, as if the current screen had sent them. */
export function restoreUnconfirmedCreates(saved: UnconfirmedCreate[]): void {
  // Without a restart, the originals still exist, and the user would be asked twice.
  saved.flatMap(({ screen }) => getUnconfirmedCreates(screen)).forEach(removeUnconfirmedCreate)
  for (const attempt of saved) {
    const status = attempt.status === 'inFlight' ? 'delayed' : attempt.status
    unconfirmedCreates.add({ ...attempt, screen: currentScreen(), status })
  }
}
