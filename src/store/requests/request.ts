import type { AxiosAdapter } from 'axios'
import { DebugLog } from '@/util/debugLog'
import { AppBus } from '../appBus'
import { checkSessionError } from '../session/sessionErrors'
import type { ApiActionPayload, ApiEnvelope } from '../types'
import { Abandoned, Cancelled, captureContext, currentScreen } from './context'
import { sendCreate, type UnconfirmedCreate } from './createRequests'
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
  /** Names the subject of the request, such as "order:", for the message catalogue and for `countAcceptedChanges`. */
  prefix: `${string}:`
  method?: 'get' | 'post' | 'put' | 'delete'
  /**
   * Replaces the payload's data; null sends none. A function gets the token, for services that expect it in the data.
   */
  data?: object | null | ((token: string | undefined) => object)
  /** What the response must contain; otherwise the request fails. An HTML page from a proxy always fails. */
  expects?: keyof typeof shapes
  timeout?: number
  /** Sends the request in place of the browser, for example with the phone's native HTTP client. */
  adapter?: AxiosAdapter
  /**
   * False if no error is shown, or if the caller shows it. 'refusals' if the caller handles missing responses itself.
   */
  tip?: boolean | 'refusals'
  /** Runs before an error is shown, for example to clear the displayed record. */
  onFailure?: () => void
  /** False for requests that need no signed-in user, or that identify the user in another way. */
  authorized?: boolean
  /** True if a refusal may be due to the user's input, such as a wrong password. The user then stays signed in. */
  keepsSession?: boolean

  /** True if the request changes no data. Default for a GET. Its response matters only on the current screen. */
  readOnly?: boolean
  /** For read requests whose response matters on any screen, because the whole session needs it. */
  forSession?: boolean
  /** For read requests: the field of a store that the response fills. A later request for another record replaces it. */
  slot?: string

  /** For requests that create something: asks the user this before sending again after a request without a response. */
  confirmResend?: string
  /**
   * False for changes that concern no record, such as uploading a file. After all others, read requests in flight are
   * repeated, because their responses may be stale.
   */
  affectsRecords?: boolean
}

interface OptionsWithOutcome<R> extends RequestOptions {
  /** Finds out after a failure whether the change was applied nevertheless. A read request can return a substitute. */
  findOutcome?: FindOutcome<R>
  /** Returns the error in a successful HTTP response, for services that refuse in this way. */
  findRefusal?: (reply: R) => RequestError | undefined
}

const REQUEST_TIMEOUT_MS = 60_000

/**
 * Sends a request as the signed-in user and returns the response. A failure is shown to the user, and rejects with a
 * `RequestError`. If the response no longer matters, the promise rejects with `Abandoned`, and nothing is shown.
 */
export async function request<T>(
  payload: ApiActionPayload,
  options: OptionsWithOutcome<ApiEnvelope<T>>,
): Promise<ApiEnvelope<T>> {
  // An empty response to a read request is a failure. It does not mean that there are no records.
  return requestRaw<ApiEnvelope<T>>(payload, isReadOnly(options) ? { expects: 'envelope', ...options } : options)
}

/** Does the same as `request`, for responses without an envelope. */
export async function requestRaw<R>(payload: ApiActionPayload, options: OptionsWithOutcome<R>): Promise<R> {
  return isReadOnly(options) ? sendRead(payload, options) : sendChange(payload, options)
}

function isReadOnly({ method = 'get', readOnly = method === 'get' }: RequestOptions): boolean {
  return readOnly
}

/**
 * Sends a read request, and repeats it if a change ends meanwhile: the stale response would undo that change on the
 * screen. The first request is aborted, because Safari gives the same response to two identical requests in flight.
 */
async function sendRead<R>(payload: ApiActionPayload, options: OptionsWithOutcome<R>): Promise<R> {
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
function sendChange<R>(payload: ApiActionPayload, options: OptionsWithOutcome<R>): Promise<R> {
  const { url, prefix, confirmResend, findOutcome, affectsRecords } = options
  // Ignore the URI of a picture when comparing requests, because it changes with each upload.
  const body = JSON.stringify(payload.data ?? options.data, (key, value) => (key === 'uri' ? undefined : value))
  const sendOnce = (attempt?: UnconfirmedCreate) => send(payload, options, attempt)
  const change = confirmResend
    ? sendCreate({ url, body, question: confirmResend }, sendOnce)
    : findOutcome
      ? sendUpdate({ url, body }, findOutcome, sendOnce)
      : sendOnce()
  trackChange(change, { prefix, affectsRecords })
  return change
}

/** Sends a request and handles its failure. `attempt` is the entry of a create request in the list of unconfirmed ones. */
async function send<R>(
  payload: ApiActionPayload,
  options: OptionsWithOutcome<R>,
  attempt?: UnconfirmedCreate,
): Promise<R> {
  const { url, prefix, method = 'get', timeout = REQUEST_TIMEOUT_MS, authorized = true, adapter, slot } = options
  const readOnly = isReadOnly(options)
  const hasTokenInData = typeof options.data === 'function'
  const token = hasTokenInData || (authorized && !payload.authorization) ? AppBus.vm.getUserToken() : undefined
  const ownData = typeof options.data === 'function' ? options.data(token) : options.data
  const data = (ownData === undefined ? payload.data : ownData) ?? undefined
  const headers = authorized ? (payload.authorization ?? bearer(token)) : {}
  const isRelevant = captureContext({
    ofScreen: readOnly && !options.forSession,
    slot,
    record: slot && url + JSON.stringify(data),
  })
  if (attempt) attempt.status = 'inFlight'
  try {
    const { signal } = payload
    const reply = await sendHttp<R>({ url, method, data, headers, timeout, adapter, signal, readOnly })
    if (!isRelevant()) throw new Abandoned()
    return checkReply(normalizeResponse(reply, prefix), options)
  } catch (cause) {
    if (!isRelevant()) throw new Abandoned()
    if (payload.signal?.aborted) throw new Cancelled()
    const error = toRequestError(cause, prefix)
    DebugLog.log(error)
    if (attempt && !error.hasNoServiceResponse) attempt.status = 'refused'
    const session = await checkSessionError(error, token, options.keepsSession)
    if (session === 'renewed') return await send(payload, options, attempt)
    if (session === 'ended' || !isRelevant()) throw new Abandoned()
    return await handleFailure(error, payload, options, isRelevant)
  }
}

/** Returns the response if the request was applied nevertheless. Otherwise shows the error and throws it. */
async function handleFailure<R>(
  error: RequestError,
  payload: ApiActionPayload,
  options: OptionsWithOutcome<R>,
  isRelevant: () => boolean,
): Promise<R> {
  options.onFailure?.()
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

const shapes = {
  rows: ({ data }) => Array.isArray(data),
  record: ({ data }) => isRecord(data) && !Array.isArray(data),
  envelope: () => true,
  token: ({ token }) => typeof token === 'string' && token !== '',
} satisfies Record<string, (body: ReplyBody) => boolean>

/** Returns the response, or throws if it is a refusal or lacks the data that the caller expects. */
function checkReply<R>(reply: R, { expects, findRefusal }: OptionsWithOutcome<R>): R {
  if (typeof reply === 'string' && reply.trimStart().startsWith('<')) throw new Error('response from a proxy')
  // Some servers send null for a list without rows.
  if (expects === 'rows' && isRecord(reply) && 'data' in reply) reply.data ??= []
  if (expects && !(isRecord(reply) && shapes[expects](reply))) throw new Error('response without data')
  const refusal = findRefusal?.(reply)
  if (refusal) throw refusal
  return reply
}

function isRecord(value: unknown): value is ReplyBody {
  return typeof value === 'object' && value !== null
}
