import axios, { AxiosError } from 'axios'
import { DebugLog } from '@/util/debugLog'
import { serializeQuery } from './query'
import { currentSession, SessionEnded } from './session'
import { showTips } from './tips'
import type { ApiActionPayload, ApiEnvelope } from './types'

export interface RequestOptions {
  url: string
  /** The module's word for its failures in the message catalogue, such as "order:". */
  prefix: `${string}:`
  method?: 'get' | 'post' | 'put' | 'delete'
  /** Sent in place of the payload's own data; null sends none. */
  data?: object | null
  /** What the reply's `data` must be; a reply without it fails like a refusal. */
  reads?: 'rows' | 'record'
  timeout?: number
  /** False where the caller shows the failure itself, or nobody does. */
  tip?: boolean
  /** True for what runs in the background: a lost connection is told, but leads nobody away from his work. */
  stay?: boolean
  /** Done before the user hears of a failure, such as emptying the shown record. */
  failed?: () => void
  /** False for the few requests that prove themselves otherwise. */
  authorized?: boolean
}

export interface ServerReply {
  status: number
  statusText: string
  data: { message?: string } | ''
}

/** A request that failed; its text form is "Error: " and the message, which the catalogue knows. */
export class RequestError extends Error {
  readonly type = 'error'

  constructor(
    message: string,
    readonly prefix: string,
    readonly response?: ServerReply,
  ) {
    super(message)
  }

  /** The server's own words, empty when it gave none. */
  get serverMessage(): string {
    const body = this.response?.data
    return (body && typeof body.message === 'string' && body.message) || ''
  }
}

/**
 * Asks a gateway and gives its reply. A failure is shown and rejects; a reply to a session that has
 * ended meanwhile rejects too, and nobody is told.
 */
export async function request<T>(payload: ApiActionPayload, options: RequestOptions): Promise<ApiEnvelope<T>> {
  return send<ApiEnvelope<T>>(payload, options)
}

/** As `request`, for the replies that are no envelope. */
export async function requestFlat<T>(payload: ApiActionPayload, options: RequestOptions): Promise<T> {
  return send<T>(payload, options)
}

async function send<R>(payload: ApiActionPayload, options: RequestOptions): Promise<R> {
  const { url, prefix, method = 'get', timeout = 0, tip = true, stay, authorized = true } = options
  const data = (options.data === undefined ? payload.data : options.data) ?? undefined
  const session = currentSession()
  try {
    const reply = await axios.request<R>({
      url,
      method,
      timeout,
      signal: payload.signal,
      headers: {
        ...(data instanceof FormData ? {} : { 'Content-Type': 'application/json' }),
        ...(authorized ? payload.authorization : {}),
      },
      ...(method === 'get' ? { params: data, paramsSerializer: { serialize: serializeQuery } } : { data }),
    })
    if (session !== currentSession()) throw new SessionEnded()
    checkShape(reply.data, options.reads)
    return reply.data
  } catch (cause) {
    if (cause instanceof SessionEnded || session !== currentSession()) throw new SessionEnded()
    if (payload.signal?.aborted) throw cause
    const error = toRequestError(cause, prefix)
    DebugLog.log(error)
    options.failed?.()
    if (tip) showTips(payload.vm, error, { stay })
    throw error
  }
}

function checkShape(body: unknown, reads: RequestOptions['reads']): void {
  if (!reads) return
  const data = (body as { data?: unknown } | null)?.data
  const fits = reads === 'rows' ? Array.isArray(data) : isRecord(data) && !Array.isArray(data)
  if (!fits) throw new Error('reply without data')
}

export function toRequestError(cause: unknown, prefix: string): RequestError {
  if (cause instanceof RequestError) return cause
  const message = cause instanceof Error ? cause.message : String(cause)
  if (!(cause instanceof AxiosError) || !cause.response) return new RequestError(message, prefix)
  const { status, statusText, data } = cause.response
  return new RequestError(message, prefix, { status, statusText, data: isRecord(data) ? data : '' })
}

function isRecord(value: unknown): value is { message?: string } {
  return typeof value === 'object' && value !== null
}
