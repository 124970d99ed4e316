import { AppBus } from './appBus'
import { useLoginStore } from './modules/login'
import type { ApiActionPayload } from './types'

/** The header pair that proves the signed-in user. */
export function bearer(token: string | undefined): { Authorization: string } {
  return { Authorization: `Bearer ${token ?? ''}` }
}

/** A payload in the name of the signed-in user, whose failures the shell shows. */
export function asUser<D extends object>(payload: ApiActionPayload<D> = {}): ApiActionPayload<D> {
  return { ...payload, authorization: bearer(useLoginStore().getUserToken), vm: AppBus.vm }
}
