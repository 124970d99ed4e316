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
  /**
   * True if the request changes no data. Its response is ignored after the user has left the screen. Default for a GET.
   */
  readOnly?: boolean
  /** True if the whole session needs the response. It then counts on any screen. */
  forSession?: boolean
  /** The place in the store that the response fills. A later request for another record replaces this one. */
  slot?: string
  /** For requests that create something: asks the user this before sending again after a request without a response. */
  confirmResend?: string
}

interface OptionsWithOutcome<R> extends RequestOptions {
  /** Finds out after a failure whether the request was applied nevertheless. */
  findOutcome?: FindOutcome<R>
  /** Returns the error in a successful HTTP response, for services that refuse in this way. */
  findRefusal?: (reply: R) => RequestError | undefined
}

const REQUEST_TIMEOUT_MS = 60_000

/** A failure within this time is a connection error, not a slow service, so a retry may help. */
const RETRY_WINDOW_MS = 5_000

/** The time when the error of each request was last shown, since the user last interacted with the page. */
const shownErrors = new Map<string, number>()
// Screen readers send a click without `pointerdown`.
for (const act of ['pointerdown', 'click']) window.addEventListener(act, () => shownErrors.clear(), true)

/** After this time a repeated error is shown again, because the data on the screen is getting old. */
const REPEAT_ERROR_AFTER_MS = 600_000

/** Returns the authorization header; empty without a token. */
export function bearer(token: string | undefined): { Authorization?: string } {
  return token ? { Authorization: `Bearer ${token}` } : {}
}

/**
 * Sends a request as the signed-in user and returns the response. A failure is shown to the user, and rejects with a
 * `RequestError`. If the response no longer matters, the promise rejects with `Abandoned`, and nothing is shown.
 */
export async function request<T>(
  payload: ApiActionPayload,
  options: OptionsWithOutcome<ApiEnvelope<T>>,
): Promise<ApiEnvelope<T>> {
  const { method = 'get', readOnly = method === 'get' } = options
  // An empty response to a read request is a failure. It does not mean that there are no records.
  return requestRaw<ApiEnvelope<T>>(payload, readOnly ? { expects: 'envelope', ...options } : options)
}

/** Does the same as `request`, for responses without an envelope. */
export async function requestRaw<R>(payload: ApiActionPayload, options: OptionsWithOutcome<R>): Promise<R> {
  const { url, prefix, method = 'get', readOnly = method === 'get', forSession, confirmResend, findOutcome } = options
  if (readOnly) return fetchLatest(payload, options)
  if (forSession) return send(payload, options)
  // Ignore the URI of a picture when comparing requests, because it changes with each upload.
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
 * Sends a read request, and repeats it if a change ends meanwhile: the stale response would undo that change on the
 * screen. The first request is aborted, because Safari gives the same response to two identical requests in flight.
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
  // Identifies the request in `shownErrors`. The data of a change is left out, because it may contain a password.
  const requestKey = JSON.stringify([currentScreen(), url, readOnly && payload.data])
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
      // Looking for an XSRF cookie would delay the request until the screen has been rendered.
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
    // Polling repeats the same error. Show it again only after `REPEAT_ERROR_AFTER_MS`, unless the user has interacted
    // with the page since.
    const isDue = Date.now() - (shownErrors.get(requestKey) ?? 0) >= REPEAT_ERROR_AFTER_MS
    if (isDue && (tip === 'refusals' ? isServiceRefusal(error) : tip)) {
      shownErrors.set(requestKey, Date.now())
      showTips(payload.vm, error)
    }
    throw error
  }
}

/**
 * Retries once after a connection error, which usually succeeds on a poor connection. After a timeout there is no
 * retry, because the user has waited long enough.
 */
async function requestWithRetry<R>(config: AxiosRequestConfig): Promise<AxiosResponse<R>> {
  const begun = Date.now()
  return axios.request<R>(config).catch((error: unknown) => {
    if (!toRequestError(error, '').hasNoServiceResponse || Date.now() - begun > RETRY_WINDOW_MS) throw error
    return axios.request<R>(config)
  })
}

/** Uploads files without a limit on the total time. The timeout applies only while there is no progress. */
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

/** Whether the browser sets the content type itself. */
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
