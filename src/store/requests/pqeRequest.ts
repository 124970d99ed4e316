import { useLoginStore } from '../modules/login'
import type { ApiActionPayload, ApiEnvelope } from '../types'
import type { FindOutcome } from './findOutcome'
import { requestRaw, type RequestOptions } from './request'
import { RequestError } from './requestError'

/** A response of the pqe service: whether the call succeeded, and the result of the service behind it. */
export interface PqeEnvelope<T = unknown> {
  code?: string
  msg?: string
  datas?: { data?: { code?: number | string; msg?: string; data?: T | null } | null } | null
}

export interface PqeOptions extends Omit<RequestOptions, 'method' | 'data' | 'expects' | 'timeout'> {
  /** Sends the id of the tenant or of the user, whose records the service then uses. */
  scope?: 'tenant' | 'user'
  /** Version of the request. Print jobs need "3". */
  version?: '1' | '3'
  /** Replaces the service's message when it refuses. */
  refusal?: string
  /** True for a service whose response does not tell whether the call succeeded. */
  neverRefuses?: boolean
}

/** The options of a request whose result has the type `T`. */
interface PqeOptionsFor<T> extends PqeOptions {
  /** The same as for `request`. The `data` of its `response` is the result of the service. */
  findOutcome?: FindOutcome<{ data: T }>
}

/**
 * Calls a pqe service and returns its result. Callers pass only the service's own fields as data. A refusal is shown to
 * the user and rejects, like a failed request.
 *
 * Every call is a POST, so set `readOnly` if it changes no data.
 */
export async function pqeRequest<T>(payload: ApiActionPayload, options: PqeOptionsFor<T>): Promise<T | undefined> {
  return (await pqeReply<T>(payload, options)).datas?.data?.data ?? undefined
}

/** Does the same as `pqeRequest`, for a page of a list. */
export async function pqeRows<T>(payload: ApiActionPayload, options: PqeOptions): Promise<ApiEnvelope<T[]>> {
  const page = await pqeRequest<Partial<ApiEnvelope<T[]>>>(payload, { readOnly: true, ...options })
  return { data: page?.data ?? [], total: page?.total }
}

/** Does the same as `pqeRequest`, but returns the whole response. */
export function pqeReply<T>(payload: ApiActionPayload, options: PqeOptionsFor<T>): Promise<PqeEnvelope<T>> {
  const { scope, version = '1', refusal, neverRefuses, findOutcome, ...rest } = options
  const login = useLoginStore()
  return requestRaw<PqeEnvelope<T>>(payload, {
    // The data contains the token. Some services also expect it in the header, so their requests set this to true.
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
      if (neverRefuses || getPQEReturnState(reply)) return undefined
      const message = getPQEReturnMsg(reply)
      return new RequestError(refusal ?? message, rest.prefix, { status: 200, statusText: '', data: { message } })
    },
    findOutcome:
      findOutcome &&
      (async (error) => {
        const outcome = await findOutcome(error)
        const data = outcome?.response && { code: 0, data: outcome.response.data }
        return outcome && { ...outcome, response: data && { code: 'OK', datas: { data } } }
      }),
  })
}

/** Returns true for a success, false for a failure, and undefined if the response tells neither. */
export function getPQEReturnState(reply: PqeEnvelope): boolean | undefined {
  if (reply.code === 'FL') return false
  const result = reply.datas?.data
  return reply.code === 'OK' && result ? parseInt(String(result.code), 10) === 0 : undefined
}

export function getPQEReturnMsg(reply: PqeEnvelope): string {
  return reply.datas?.data?.msg || reply.msg || '未知错误'
}
