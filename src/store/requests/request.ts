import axios, { AxiosError, type AxiosAdapter, type AxiosRequestConfig, type AxiosResponse } from 'axios'
import { DebugLog } from '@/util/debugLog'
import { AppBus } from '../appBus'
import { checkSessionError } from '../session/sessionErrors'
import type { ApiActionPayload, ApiEnvelope } from '../types'
import { normalizeResponse } from './normalize'
import { sendUpdate, sendCreate, ConflictError, notifyConflict, type FindOutcome } from './outcome'
import { trackRequest, getChangeSignal } from './inFlight'
import { serializeQuery } from './query'
import { isServiceRefusal, RequestError } from './requestError'
import { showTips } from './tips'
import { Abandoned, currentScreen, Cancelled, captureContext } from './context'

export { RequestError }

export interface RequestOptions {
  url: string
  /** Names what the request is about, such as "order:", for the message catalogue and for `countAcceptedChanges`. */
  prefix: `${string}:`
  method?: 'get' | 'post' | 'put' | 'delete'
  /**
   * Replaces the payload's data; null sends none. A function gets the token, for services that expect it in the data.
   */
  data?: object | null | ((token: string | undefined) => object)
  /** What the reply must contain; a reply without it counts as a failure, as a proxy's own page always does. */
  expects?: keyof typeof shapes
  timeout?: number
  /** Who sends it; the page when absent. */
  adapter?: AxiosAdapter
  /** False if the caller shows the failure itself, or if nobody should see it; 'refusals' if it shows only lost requests. */
  tip?: boolean | 'refusals'
  /** Runs before the user is told of a failure, for example to clear the shown record. */
  onFailure?: () => void
  /** False for the few requests that need no user, or prove him in another way. */
  authorized?: boolean
  /** True if a refusal may be about what the user has just typed or chosen: then he stays signed in. */
  keepsSession?: boolean
  /** True if it only reads, so that its answer matters only to the screen that waits for it. The default for a GET. */
  readOnly?: boolean
  /** True if the whole session needs the answer, which then counts on any screen. */
  forSession?: boolean
  /** The place in the store that the answer fills; a later request for another record makes this one void. */
  slot?: string
  /** If it creates something: the question to the user before it is sent again after a lost answer. */
  confirmResend?: string
}

interface OptionsWithOutcome<R> extends RequestOptions {
  /** Looks after a failure what has become of the thing, which may have been done after all. */
  findOutcome?: FindOutcome<R>
  /** For services that refuse within a proper reply. */
  findRefusal?: (reply: R) => RequestError | undefined
}

/** How long a server may take to answer, in milliseconds. */
const REQUEST_TIMEOUT_MS = 60_000

/** Within so many milliseconds a failure is one of the line, not of a service that is too slow. */
const RETRY_WINDOW_MS = 5_000

/** When the user has read of a question's failure on a screen, since he last touched it. */
const shownErrors = new Map<string, number>()
// Screen readers click without a touch.
for (const act of ['pointerdown', 'click']) window.addEventListener(act, () => shownErrors.clear(), true)

/** After this time in ms he reads of it again, because what he sees has grown old. */
const REPEAT_ERROR_AFTER_MS = 600_000

/** The header that proves the user's identity; empty without a token. */
export function bearer(token: string | undefined): { Authorization?: string } {
  return token ? { Authorization: `Bearer ${token}` } : {}
}

/**
 * Sends a request in the name of the signed-in user, and returns the reply. A failure is shown and rejects. When nobody
 * waits for the answer any more, it rejects silently with `Abandoned`.
 */
export async function request<T>(
  payload: ApiActionPayload,
  options: OptionsWithOutcome<ApiEnvelope<T>>,
): Promise<ApiEnvelope<T>> {
  const { method = 'get', readOnly = method === 'get' } = options
  // A service that answers a question with nothing at all has not said that there is nothing.
  return requestRaw<ApiEnvelope<T>>(payload, readOnly ? { expects: 'envelope', ...options } : options)
}

/** As `request`, for replies without an envelope. */
export async function requestRaw<R>(payload: ApiActionPayload, options: OptionsWithOutcome<R>): Promise<R> {
  const { url, prefix, method = 'get', readOnly = method === 'get', forSession, confirmResend, findOutcome } = options
  if (readOnly) return fetchLatest(payload, options)
  if (forSession) return send(payload, options)
  // A picture has another address after each upload.
  const body = JSON.stringify(payload.data ?? options.data, (key, value) => (key === 'uri' ? undefined : value))
  const act = { url, body }
  const once = (sent?: { isRefused?: boolean }) => send(payload, options, sent)
  const action = confirmResend
    ? sendCreate(act, confirmResend, once)
    : findOutcome
      ? sendUpdate(act, findOutcome, once)
      : once()
  trackRequest(action, prefix)
  return action
}

/**
 * Asks again as soon as the user has changed something: an answer from before would undo it on the screen. So the old
 * question ends first, because Safari answers two equal ones that are under way with one answer.
 */
async function fetchLatest<R>(payload: ApiActionPayload, options: OptionsWithOutcome<R>): Promise<R> {
  const changed = getChangeSignal()
  const { signal = changed } = payload
  try {
    const reply = await send({ ...payload, signal }, options)
    if (!changed.aborted) return reply
  } catch (error) {
    if (signal !== changed || !(error instanceof Cancelled)) throw error
  }
  return fetchLatest(payload, options)
}

async function send<R>(
  payload: ApiActionPayload,
  options: OptionsWithOutcome<R>,
  sent: { isRefused?: boolean } = {},
): Promise<R> {
  const { url, prefix, method = 'get', timeout = REQUEST_TIMEOUT_MS, tip = true, authorized = true } = options
  const { readOnly = method === 'get', forSession = false, slot } = options
  const carriesToken = (authorized && !payload.authorization) || typeof options.data === 'function'
  const token = carriesToken ? AppBus.vm.getUserToken() : undefined
  const given = typeof options.data === 'function' ? options.data(token) : options.data
  const data = (given === undefined ? payload.data : given) ?? undefined
  // What is sent may hold a secret, so only questions are kept whole.
  const question = JSON.stringify([currentScreen(), url, readOnly && payload.data])
  sent.isRefused = false
  const isWanted = captureContext({
    ofScreen: readOnly && !forSession,
    slot,
    record: slot && url + JSON.stringify(data),
  })
  try {
    const reply = await (data instanceof FormData ? upload<R> : readOnly ? requestWithRetry<R> : axios.request<R>)({
      url,
      method,
      timeout,
      adapter: options.adapter,
      signal: payload.signal,
      // Looking for a cookie would keep the question back until the screen has been drawn.
      withXSRFToken: false,
      headers: {
        ...(isForm(data) ? {} : { 'Content-Type': 'application/json' }),
        ...(authorized ? (payload.authorization ?? bearer(token)) : {}),
      },
      ...(method === 'get' ? { params: data, paramsSerializer: { serialize: serializeQuery } } : { data }),
    })
    if (!isWanted()) throw new Abandoned()
    const body = normalizeResponse(reply.data, prefix)
    checkShape(body, options.expects)
    const refusal = options.findRefusal?.(body)
    if (refusal) throw refusal
    return body
  } catch (cause) {
    if (!isWanted()) throw new Abandoned()
    if (payload.signal?.aborted) throw new Cancelled()
    const error = toRequestError(cause, prefix)
    DebugLog.log(error)
    sent.isRefused = !error.hasNoServiceResponse
    const signIn = await checkSessionError(error, token, options.keepsSession)
    if (signIn === 'renewed') return await send(payload, options, sent)
    if (signIn === 'ended' || !isWanted()) throw new Abandoned()
    options.onFailure?.()
    const found = await options.findOutcome?.(error)
    if (!isWanted()) throw new Abandoned()
    found?.show?.()
    if (found?.answer) return found.answer
    if (found?.hasConflict) {
      notifyConflict()
      throw new ConflictError(error.message, prefix, error.response)
    }
    // Who has done nothing since he read of it hears of what repeats by itself only now and then.
    const isDue = Date.now() - (shownErrors.get(question) ?? 0) >= REPEAT_ERROR_AFTER_MS
    if (isDue && (tip === 'refusals' ? isServiceRefusal(error) : tip)) {
      shownErrors.set(question, Date.now())
      showTips(payload.vm, error)
    }
    throw error
  }
}

/** On a poor line, the second try mostly arrives. After a time-out there is none, because nobody waits that long. */
async function requestWithRetry<R>(config: AxiosRequestConfig): Promise<AxiosResponse<R>> {
  const begun = Date.now()
  return axios.request<R>(config).catch((error: unknown) => {
    if (!toRequestError(error, '').hasNoServiceResponse || Date.now() - begun > RETRY_WINDOW_MS) throw error
    return axios.request<R>(config)
  })
}

/** Files may take as long as they need, as long as something moves. */
async function upload<R>(config: AxiosRequestConfig): Promise<AxiosResponse<R>> {
  const { signal, timeout = REQUEST_TIMEOUT_MS } = config
  const ending = new AbortController()
  const end = () => ending.abort()
  let timer = setTimeout(end, timeout)
  if (signal?.aborted) end()
  signal?.addEventListener?.('abort', end)
  function onUploadProgress(): void {
    clearTimeout(timer)
    timer = setTimeout(end, timeout)
  }
  try {
    return await axios.request<R>({ ...config, timeout: 0, signal: ending.signal, onUploadProgress })
  } catch (error) {
    throw ending.signal.aborted ? new AxiosError(`timeout of ${timeout}ms exceeded`) : error
  } finally {
    clearTimeout(timer)
  }
}

/** The browser itself sets the content type of a form. */
function isForm(data: unknown): boolean {
  return data instanceof FormData || data instanceof URLSearchParams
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

function checkShape(body: unknown, expects: RequestOptions['expects']): void {
  if (typeof body === 'string' && body.trimStart().startsWith('<')) throw new Error("a proxy's own page")
  // Some servers send null for a list without rows.
  if (expects === 'rows' && isRecord(body) && 'data' in body) body.data ??= []
  if (expects && !(isRecord(body) && shapes[expects](body))) throw new Error('reply without data')
}

function toRequestError(cause: unknown, prefix: string): RequestError {
  if (cause instanceof RequestError) return cause
  const message = cause instanceof Error ? cause.message : String(cause)
  if (!(cause instanceof AxiosError) || !cause.response) return new RequestError(message, prefix)
  const { status, statusText, data } = cause.response
  return new RequestError(message, prefix, { status, statusText, data: isRecord(data) ? data : '' })
}

function isRecord(value: unknown): value is ReplyBody {
  return typeof value === 'object' && value !== null
}
