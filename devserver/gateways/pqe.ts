import type { EndpointName } from '@/config/endpoints'
import type { Fields } from '../query'
import { publicRoute, GatewayError, text, type Route, type SignedInCall } from '../route'
import { checkToken } from './sessions'
import { pqeUserID } from './users'

/**
 * Wraps a service of the `pqe` gateway, which has its own format: the token is sent in the body, and the response
 * reports errors in its body, never by the HTTP status.
 */
export function pqeService(url: EndpointName, handle: (call: SignedInCall) => object | undefined): Route {
  return publicRoute('POST', url, (call) => {
    try {
      const signedIn = { ...call, ...checkToken(call.world, call.token) }
      checkScope(signedIn)
      return envelope({ code: 0, msg: '', data: handle(signedIn) ?? null })
    } catch (error) {
      if (!(error instanceof GatewayError)) throw error
      if (error.status === 401) return { code: 'FL', msg: error.message }
      return envelope({ code: 1, msg: error.message, data: null })
    }
  })
}

/** Returns the requested page of rows, or all rows if the request has no page size. */
export function pageOf<T>(rows: readonly T[], { pageNum, pageSize }: Fields): { data: T[]; total: number } {
  const size = Number(pageSize) || rows.length
  const from = (Number(pageNum) || 0) * size
  return { data: rows.slice(from, from + size), total: rows.length }
}

function envelope(result: { code: number; msg: string; data: object | null }): object {
  return { code: 'OK', msg: '', datas: { data: result } }
}

/** Throws if the request names another plant or user than the caller's own. */
function checkScope({ session, user, body }: Omit<SignedInCall, 'tenant'>): void {
  if (body.appCode !== undefined && text(body.appCode) !== session.tid) throw new GatewayError('无权访问当前厂家')
  const isDifferent = (value: unknown, expected: string) => value !== undefined && value !== expected
  if (isDifferent(body.currentUser, user.id) || isDifferent(body.userId, pqeUserID(user.id)))
    throw new GatewayError('无权访问当前用户')
}
