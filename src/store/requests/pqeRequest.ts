import { useLoginStore } from '../modules/login'
import type { ApiActionPayload, ApiEnvelope } from '../types'
import { RequestError, requestRaw, type RequestOptions } from './request'
import type { FindOutcome } from './outcome'

/** A reply of the pqe service: whether the call succeeded, and inside it the service's own result. */
export interface PqeEnvelope<T = unknown> {
  code?: string
  msg?: string
  datas?: { data?: { code?: number | string; msg?: string; data?: T | null } | null } | null
}

interface OptionsWithOutcome<T> extends PqeOptions {
  /** Looks after a failure or a refusal what has become of the thing; its answer is the record. */
  findOutcome?: FindOutcome<{ data: T }>
}

export interface PqeOptions extends Omit<RequestOptions, 'method' | 'data' | 'expects' | 'timeout'> {
  /** The records that the service looks at: it is told the tenant or the user. */
  scope?: 'tenant' | 'user'
  version?: '1' | '3'
  /** Shown in place of the service's own words when it refuses. */
  refusal?: string
  /** For a service that does not say whether the call succeeded. */
  anyState?: boolean
}

/**
 * Calls a pqe service and returns its result; the caller's data holds only the service's own fields. A refusal is shown
 * and rejects, like a failed request.
 */
export async function pqeRequest<T>(payload: ApiActionPayload, options: OptionsWithOutcome<T>): Promise<T | undefined> {
  return (await pqeReply<T>(payload, options)).datas?.data?.data ?? undefined
}

/** As `pqeRequest`, for a page of a list. */
export async function pqeRows<T>(payload: ApiActionPayload, options: PqeOptions): Promise<ApiEnvelope<T[]>> {
  const page = await pqeRequest<Partial<ApiEnvelope<T[]>>>(payload, { readOnly: true, ...options })
  return { data: page?.data ?? [], total: page?.total }
}

/** As `pqeRequest`, for callers that need the whole reply. */
export function pqeReply<T>(payload: ApiActionPayload, options: OptionsWithOutcome<T>): Promise<PqeEnvelope<T>> {
  const { scope, version = '1', refusal, anyState, findOutcome, ...rest } = options
  const login = useLoginStore()
  return requestRaw<PqeEnvelope<T>>(payload, {
    authorized: false,
    ...rest,
    method: 'post',
    data: (token) => ({
      x_version: version,
      x_token: `Bearer ${token ?? ''}`,
      ...(scope === 'tenant' && { appCode: login.getUserInfo?.tid }),
      ...(scope === 'user' && { currentUser: login.getUserId }),
      ...payload.data,
    }),
    findRefusal(reply) {
      if (anyState || getPQEReturnState(reply)) return undefined
      const message = getPQEReturnMsg(reply)
      return new RequestError(refusal ?? message, rest.prefix, { status: 200, statusText: '', data: { message } })
    },
    findOutcome:
      findOutcome &&
      (async (error) => {
        const found = await findOutcome(error)
        const data = found?.answer && { code: 0, data: found.answer.data }
        return found && { ...found, answer: data && { code: 'OK', datas: { data } } }
      }),
  })
}

/** True for a success, false for a failure, undefined for a reply that says neither. */
export function getPQEReturnState(reply: PqeEnvelope): boolean | undefined {
  if (reply.code === 'FL') return false
  const result = reply.datas?.data
  return reply.code === 'OK' && result ? parseInt(String(result.code), 10) === 0 : undefined
}

export function getPQEReturnMsg(reply: PqeEnvelope): string {
  return reply.datas?.data?.msg || reply.msg || '未知错误'
}
