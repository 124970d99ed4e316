import { findTransitionOutcome } from '../requests/findOutcome'
import { request, type RequestOptions } from '../requests/request'
import type { ApiActionPayload, ApiEnvelope } from '../types'

interface Duty<R> extends Pick<RequestOptions, 'url' | 'prefix' | 'method' | 'expects'> {
  startsDuty: boolean
  /** Reads the record that shows who is on duty, such as the truck or the site's order. */
  read: () => Promise<R>
  /** Returns whether the signed-in user is on duty according to this record. */
  isUserOnDuty: (record: R) => boolean
}

/** Starts or ends the user's duty on a truck, a pump car or a site. */
export function changeDuty<R>(
  payload: ApiActionPayload,
  { startsDuty, read, isUserOnDuty, ...options }: Duty<R>,
): Promise<ApiEnvelope<R>> {
  const [seen, to] = startsDuty ? ['off duty', 'on duty'] : ['on duty', 'off duty']
  const stateOf = (record: R) => (isUserOnDuty(record) ? 'on duty' : 'off duty')
  const findOutcome = findTransitionOutcome({ seen, to, read, stateOf })
  return request<R>(payload, { method: 'put', data: null, ...options, findOutcome })
}
