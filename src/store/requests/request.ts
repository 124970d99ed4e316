import type { AxiosAdapter } from 'axios'
import { DebugLog } from '@/util/debugLog'
import { AppBus } from '../appBus'
import { checkSessionError } from '../session/sessionErrors'
import type { ApiActionPayload, ApiEnvelope } from '../types'
import { isInBackground } from './background'
import { Abandoned, Cancelled, captureContext, currentScreen } from './context'
import {
  addUnconfirmedCreate,
  removeUnconfirmedCreate,
  sendCreate,
  trackCreateTimes,
  type FindSimilar,
  type UnconfirmedCreate,
} from './createRequests'
import type { FindOutcome } from './findOutcome'
import { ConflictError, isPqeRefusal, type RequestError } from './requestError'
import { notifyConflict, sendUpdate } from './updateRequests'
import { sendHttp, toRequestError } from './http'
import { getChangeSignal, trackChange } from './inFlight'
import { normalizeResponse } from './normalize'
import { shouldShowError } from './repeatedErrors'
import { showTips } from './tips'

export interface RequestOptions {
  url: string
  /**
   * Names the subject of the request, such as "order:". With the service's message, it selects the error text
   * (`tips.ts`). `restoreFormat` and `countAcceptedChanges` use it, too.
   */
  prefix: `${string}:`
  method?: 'get' | 'post' | 'put' | 'delete'
  /**
   * Replaces the payload's data; null sends none. A function gets the token, for services that expect it in the data.
   */
  data?: object | null | ((token: string | undefined) => object)
  /** What the response must contain; otherwise the request fails. An HTML page from a proxy always fails. */
  expects?: keyof typeof CONTENT_CHECKS
  /** Milliseconds; one minute by default. An upload may take longer, as long as it makes progress. */
  timeout?: number
  /** Sends the request in place of the browser, for example with the phone's native HTTP client. */
  adapter?: AxiosAdapter
  /**
   * False if no error is shown, or if the caller shows it. With 'refusals', only refusals by a pqe service are shown,
   * and the caller handles all other failures. The user is always told about conflicts and an expired session.
   */
  tip?: boolean | 'refusals'
  /** Runs after a failure, before its error is shown. For example, it clears the displayed record. */
  onFailure?: () => void
  /** False for requests that need no signed-in user, or that identify the user in another way. */
  authorized?: boolean
  /** True if the service may refuse the user's input, such as a wrong password. That does not end the session. */
  keepsSession?: boolean

  /**
   * True if the request changes no data. This is the default for a GET; set it for a POST that only reads. The response
   * then matters only while the current screen is open, unless `forSession` is true.
   */
  readOnly?: boolean
  /** For read requests whose response matters on any screen, because the whole session needs it. */
  forSession?: boolean
  /**
   * For read requests: a name for the field of the store that the response fills. The response is ignored if another
   * record has been requested for this field since.
   */
  slot?: string

  /**
   * For requests that create something: the question to the user before the request is sent again, if it got no
   * response the first time. One of the constants of `createRequests.ts`. If the user declines, the promise rejects
   * with `Cancelled`.
   */
  confirmResend?: string
  /**
   * False for changes that concern no record, such as uploading a file. After all others, read requests in flight are
   * repeated, because their responses may be stale.
   */
  affectsRecords?: boolean
  /** False for changes that don't send the form on the screen, such as the request for an SMS code. */
  sendsInput?: boolean
}

/** The options of a request whose response has the type `R`. */
interface OptionsFor<R> extends RequestOptions {
  /** For changes: finds out after a failure whether the change was applied nevertheless; see `findOutcome.ts`. */
  findOutcome?: FindOutcome<R>
  /**
   * For requests with `confirmResend`: lists the records among which the new one must be. If there is no response, the
   * app looks for it, and asks the user only if that fails. The promise then resolves without the service's response, so
   * callers can't read it.
   */
  findSimilar?: unknown extends R ? FindSimilar : never
  /**
   * For read requests: returns the response to use after a failure, for example an empty list if the user lacks the
   * right. If it returns undefined, the request fails.
   */
  getDefaultResponse?: (error: RequestError) => R | undefined
  /** Returns the error in a successful HTTP response, for services that refuse in this way. */
  findRefusal?: (reply: R) => RequestError | undefined
}

const REQUEST_TIMEOUT_MS = 60_000

/**
 * Sends a request and returns the response. A failure is shown to the user, and rejects with a `RequestError`. If the
 * response no longer matters, the promise rejects with `Abandoned`, and no failure is shown. If the session has
 * expired, the promise also rejects with `Abandoned`, and the login page shows the reason.
 */
export async function request<T>(
  payload: ApiActionPayload,
  options: OptionsFor<ApiEnvelope<T>>,
): Promise<ApiEnvelope<T>> {
  // An empty response to a read request is a failure. It does not mean that there are no records.
  return requestRaw<ApiEnvelope<T>>(payload, isReadOnly(options) ? { expects: 'envelope', ...options } : options)
}

/** Does the same as `request`, for responses without an envelope. */
export async function requestRaw<R>(payload: ApiActionPayload, options: OptionsFor<R>): Promise<R> {
  return isReadOnly(options) ? sendRead(payload, options) : sendChange(payload, options)
}

function isReadOnly({ method = 'get', readOnly = method === 'get' }: RequestOptions): boolean {
  return readOnly
}

/**
 * Sends a read request, and repeats it if a change ends meanwhile: the stale response would undo that change on the
 * screen. The first request is aborted, because Safari gives the same response to two identical requests in flight. If
 * the caller has passed a `signal`, the first request completes before it is repeated.
 */
async function sendRead<R>(payload: ApiActionPayload, options: OptionsFor<R>): Promise<R> {
  const changeSignal = getChangeSignal()
  const { signal = changeSignal } = payload
  try {
    const reply = await send({ ...payload, signal }, options)
    if (!changeSignal.aborted) return reply
  } catch (error) {
    const isStale = signal === changeSignal && error instanceof Cancelled
    if (!isStale) throw error
  }
  return sendRead(payload, options)
}

/** Sends a change. It is tracked until it ends, even if the user leaves the screen. */
function sendChange<R>(payload: ApiActionPayload, options: OptionsFor<R>): Promise<R> {
  const { prefix, affectsRecords, sendsInput } = options
  const change = sendUnlessDuplicate(payload, options)
  trackChange(change, { prefix, affectsRecords, sendsInput })
  return change
}

/** Sends a change. If an earlier attempt got no response, first checks whether it was applied, or asks the user. */
function sendUnlessDuplicate<R>(payload: ApiActionPayload, options: OptionsFor<R>): Promise<R> {
  const { url, confirmResend, findSimilar, findOutcome } = options
  // Identifies a repetition by the caller's input, without the URI of a picture, which changes with each upload.
  const body = JSON.stringify(payload.data ?? options.data, (key, value) => (key === 'uri' ? undefined : value))
  if (confirmResend) {
    return sendCreate<R>({ url, body, question: confirmResend, findSimilar }, (attempt, findCreated) => {
      const findEither: FindOutcome<R> = async (error) => (await findCreated(error)) ?? findOutcome?.(error)
      return send(payload, { ...options, findOutcome: findEither }, attempt)
    })
  }
  if (findOutcome) return sendUpdate({ url, body }, findOutcome, () => send(payload, options))
  // Callers leave out both options if they can safely send the change again.
  return send(payload, options)
}

/** Sends a request and handles its failure. `attempt` is a create request that counts as unconfirmed until it ends. */
async function send<R>(payload: ApiActionPayload, options: OptionsFor<R>, attempt?: UnconfirmedCreate): Promise<R> {
  const { url, prefix, method = 'get', timeout = REQUEST_TIMEOUT_MS, authorized = true, adapter, slot } = options
  const readOnly = isReadOnly(options)
  const inBackground = readOnly && isInBackground()
  const token = getToken(payload, options)
  const data = getData(payload, options, token)
  const headers = authorized ? (payload.authorization ?? bearer(token)) : {}
  const isRelevant = captureContext({
    ofScreen: readOnly && !options.forSession,
    slot,
    record: slot && url + JSON.stringify(data),
  })
  if (attempt) addUnconfirmedCreate(attempt)
  try {
    const { signal } = payload
    const reply = await sendHttp<R>({ url, method, data, headers, timeout, adapter, signal, readOnly })
    trackCreateTimes(reply)
    if (!isRelevant()) throw new Abandoned()
    return checkReply(normalizeResponse(reply, prefix), options)
  } catch (cause) {
    if (!isRelevant()) throw new Abandoned()
    if (payload.signal?.aborted) throw new Cancelled()
    const error = toRequestError(cause, prefix)
    DebugLog.log(error)
    // If the refusal ends the session, a draft is saved. It must not contain this attempt, which certainly failed.
    if (attempt && !error.hasNoServiceResponse) removeUnconfirmedCreate(attempt)
    const session = await checkSessionError(error, token, options.keepsSession)
    if (session === 'renewed') return await send(payload, options, attempt)
    if (session === 'ended' || !isRelevant()) throw new Abandoned()
    const tip = error.hasNoServiceResponse && options.tip
    const failureOptions = inBackground ? { ...options, tip, onFailure: undefined } : options
    return await handleFailure(error, payload, failureOptions, isRelevant)
  }
}

/** Returns the user's token if the request contains it. Without the token, a refusal cannot mean an expired session. */
function getToken(
  { authorization }: ApiActionPayload,
  { data, authorized = true }: RequestOptions,
): string | undefined {
  const isInData = typeof data === 'function'
  const isInHeader = authorized && !authorization
  return isInData || isInHeader ? AppBus.vm.getUserToken() : undefined
}

/** Returns the data to send: that of the options or, if they have none, that of the payload. */
function getData(payload: ApiActionPayload, { data }: RequestOptions, token: string | undefined): object | undefined {
  const dataOfOptions = typeof data === 'function' ? data(token) : data
  return (dataOfOptions === undefined ? payload.data : dataOfOptions) ?? undefined
}

/**
 * Returns the response from `getDefaultResponse` or `findOutcome`, if there is one. Otherwise throws a `ConflictError`,
 * of which the user is always told, or the original error, which is shown if the option `tip` allows it.
 */
async function handleFailure<R>(
  error: RequestError,
  payload: ApiActionPayload,
  options: OptionsFor<R>,
  isRelevant: () => boolean,
): Promise<R> {
  options.onFailure?.()
  const defaultResponse = options.getDefaultResponse?.(error)
  if (defaultResponse) return defaultResponse
  const outcome = await options.findOutcome?.(error)
  if (!isRelevant()) throw new Abandoned()
  outcome?.show?.()
  if (outcome?.response) return outcome.response
  if (outcome?.hasConflict) {
    notifyConflict()
    throw new ConflictError(error.message, error.prefix, error.response)
  }
  const { url, tip = true } = options
  // The data of a change is left out, because it may contain a password.
  const requestKey = JSON.stringify([currentScreen(), url, isReadOnly(options) && payload.data])
  const isShown = tip === 'refusals' ? isPqeRefusal(error) : tip
  if (isShown && shouldShowError(requestKey)) showTips(payload.vm, error)
  throw error
}

/** Returns the authorization header; empty without a token. */
export function bearer(token: string | undefined): { Authorization?: string } {
  return token ? { Authorization: `Bearer ${token}` } : {}
}

interface ReplyBody {
  data?: unknown
  token?: unknown
  message?: string
}

/** Checks for the option `expects`. All of them reject an empty response and plain text. */
const CONTENT_CHECKS = {
  rows: ({ data }) => Array.isArray(data),
  record: ({ data }) => isRecord(data) && !Array.isArray(data),
  envelope: () => true,
  token: ({ token }) => typeof token === 'string' && token !== '',
} satisfies Record<string, (body: ReplyBody) => boolean>

/** Returns the response, or throws if it is a refusal or lacks the data that the caller expects. */
function checkReply<R>(reply: R, { expects, findRefusal }: OptionsFor<R>): R {
  if (typeof reply === 'string' && reply.trimStart().startsWith('<')) throw new Error('response from a proxy')
  // Some servers send null for a list without rows.
  if (expects === 'rows' && isRecord(reply) && 'data' in reply) reply.data ??= []
  if (expects && !(isRecord(reply) && CONTENT_CHECKS[expects](reply))) throw new Error('response without data')
  const refusal = findRefusal?.(reply)
  if (refusal) throw refusal
  return reply
}

function isRecord(value: unknown): value is ReplyBody {
  return typeof value === 'object' && value !== null
}
