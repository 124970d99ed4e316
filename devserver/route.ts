import type { EndpointName } from '@/config/endpoints'
import type { Fields } from './query'
import type { Session, Tenant, User } from './world/types'
import type { World } from './world/world'

type Method = 'GET' | 'POST' | 'PUT' | 'DELETE'

/** Name of an endpoint, with the path that calls append to it, such as "USERS_URL/:id". */
export type Address = EndpointName | `${EndpointName | 'CUBE_THREE_BASE'}/${string}`

/** A request as the gateways' code sees it. */
export interface Call {
  world: World
  params: Record<string, string>
  query: Fields
  /** The JSON body or the fields of a form. */
  body: Fields
  /** The Bearer token, not yet checked. */
  token: string
  /** Origin at which the caller reaches this server. */
  origin: string
}

export interface SignedInCall extends Call {
  session: Session
  user: User
  /** The plant that the user is signed in to; absent for an account without a plant. */
  tenant?: Tenant
}

type Reply = object | Promise<object>

export type Route =
  | { method: Method; address: Address; open: true; answer: (call: Call) => Reply }
  | { method: Method; address: Address; open: false; answer: (call: SignedInCall) => Reply }

/** A route for signed-in people. */
export function route(method: Method, address: Address, answer: (call: SignedInCall) => Reply): Route {
  return { method, address, open: false, answer }
}

/** A route that anybody may call. */
export function openRoute(method: Method, address: Address, answer: (call: Call) => Reply): Route {
  return { method, address, open: true, answer }
}

/** Ends a call with the gateway's own error text, which the client's message catalogue translates. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly status: 400 | 401 = 400,
  ) {
    super(message)
  }
}

export function text(value: unknown): string {
  return typeof value === 'string' || typeof value === 'number' ? String(value) : ''
}
