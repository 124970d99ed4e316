import { findTransitionOutcome } from '../requests/outcome'
import { request, type RequestOptions } from '../requests/request'
import type { ApiActionPayload, ApiEnvelope } from '../types'

interface Duty<R> extends Pick<RequestOptions, 'url' | 'prefix' | 'method' | 'expects'> {
  begins: boolean
  /** Reads what the user is on duty for, and finds out whether it is he who has the duty. */
  read: () => Promise<R>
  isMine: (record: R) => boolean
}

/** Begins or ends the user's own duty, on a truck, a pump car or a site. */
export function changeDuty<R>(
  payload: ApiActionPayload,
  { begins, read, isMine, ...options }: Duty<R>,
): Promise<ApiEnvelope<R>> {
  const [seen, to] = begins ? ['off duty', 'on duty'] : ['on duty', 'off duty']
  const stateOf = (record: R) => (isMine(record) ? 'on duty' : 'off duty')
  const findOutcome = findTransitionOutcome({ seen, to, read, stateOf })
  return request<R>(payload, { method: 'put', data: null, ...options, findOutcome })
}
