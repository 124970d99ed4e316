import axios, { AxiosError, type AxiosRequestConfig, type AxiosResponse } from 'axios'
import { confirmConnection, expectResponse } from './connectionStatus'
import { serializeQuery } from './query'
import { RequestError } from './requestError'

/* Sends one HTTP request, including its timeout and the retry of read requests. */

/** After a failure within this time, a retry may help. A later failure means that the service is slow. */
const RETRY_WINDOW_MS = 5_000
/** A request with a longer timeout is expected to be slow. */
const SLOW_TIMEOUT_MS = 60_000

interface HttpRequest extends Pick<AxiosRequestConfig, 'url' | 'method' | 'data' | 'adapter' | 'signal' | 'headers'> {
  timeout: number
  readOnly: boolean
}

export async function sendHttp<R>({ method, data, readOnly, headers, ...rest }: HttpRequest): Promise<R> {
  const sendRequest = data instanceof FormData ? upload<R> : readOnly ? requestWithRetry<R> : sendOnce<R>
  // For forms, the browser or axios sets the content type.
  const isForm = data instanceof FormData || data instanceof URLSearchParams
  const reply = await sendRequest({
    ...rest,
    method,
    // Looking for an XSRF cookie would delay the request until the screen has been rendered.
    withXSRFToken: false,
    headers: { ...(isForm ? {} : { 'Content-Type': 'application/json' }), ...headers },
    ...(method === 'get' ? { params: data, paramsSerializer: { serialize: serializeQuery } } : { data }),
  })
  return reply.data
}

/** Sends a request without a retry, and tracks whether there is a response. */
async function sendOnce<R>(config: AxiosRequestConfig): Promise<AxiosResponse<R>> {
  // Some statistics take minutes, even on a good connection.
  const stopWaiting = (config.timeout ?? 0) > SLOW_TIMEOUT_MS ? undefined : expectResponse()
  try {
    const reply = await axios.request<R>(config)
    confirmConnection()
    return reply
  } catch (error) {
    if (axios.isCancel(error)) stopWaiting?.()
    else if (error instanceof AxiosError && error.response) confirmConnection()
    throw error
  }
}

/**
 * Retries once if there is no response from the service, which usually helps on a poor connection. If the user has
 * already waited for longer than `RETRY_WINDOW_MS`, there is no retry.
 */
async function requestWithRetry<R>(config: AxiosRequestConfig): Promise<AxiosResponse<R>> {
  const startedAt = Date.now()
  return sendOnce<R>(config).catch((error: unknown) => {
    const mayRetry = toRequestError(error, '').hasNoServiceResponse && Date.now() - startedAt <= RETRY_WINDOW_MS
    if (!mayRetry) throw error
    return sendOnce<R>(config)
  })
}

/** Uploads files without a limit on the total time. The timeout applies only while there is no progress. */
async function upload<R>(config: AxiosRequestConfig & { timeout: number }): Promise<AxiosResponse<R>> {
  const { signal, timeout } = config
  const controller = new AbortController()
  const abort = () => controller.abort()
  let timer = setTimeout(abort, timeout)
  if (signal?.aborted) abort()
  signal?.addEventListener?.('abort', abort)
  function onUploadProgress(): void {
    confirmConnection()
    clearTimeout(timer)
    timer = setTimeout(abort, timeout)
  }
  try {
    return await sendOnce<R>({ ...config, timeout: 0, signal: controller.signal, onUploadProgress })
  } catch (error) {
    throw controller.signal.aborted ? new AxiosError(`timeout of ${timeout}ms exceeded`) : error
  } finally {
    clearTimeout(timer)
  }
}

export function toRequestError(cause: unknown, prefix: string): RequestError {
  if (cause instanceof RequestError) return cause
  const message = cause instanceof Error ? cause.message : String(cause)
  if (!(cause instanceof AxiosError) || !cause.response) return new RequestError(message, prefix)
  const { status, statusText, data } = cause.response
  return new RequestError(message, prefix, {
    status,
    statusText,
    data: typeof data === 'object' && data !== null ? data : '',
  })
}
