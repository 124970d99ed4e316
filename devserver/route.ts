import type { EndpointName } from '@/config/endpoints'
import type { Fields } from './query'
import type { Session, Tenant, User } from './world/types'
import type { World } from './world/world'

type Method = 'GET' | 'POST' | 'PUT' | 'DELETE'

/**
 * Name of an endpoint, followed by the rest of the path if there is any, such as "USERS_URL/:id". The packing
 * simulation has only a base URL, `CUBE_THREE_BASE`.
 */
export type EndpointPath = EndpointName | `${EndpointName | 'CUBE_THREE_BASE'}/${string}`

/** A request as the route handlers receive it. */
export interface Call {
  world: World
  params: Record<string, string>
  query: Fields
  /** The JSON body or the fields of a form. */
  body: Fields
  /** The Bearer token, not yet checked. */
  token: string
  /** Origin of this server in the URL of the request, such as "http://localhost:5173". */
  origin: string
}

export interface SignedInCall extends Call {
  session: Session
  user: User
  /** The plant that the user is signed in to; absent for an account without a plant, or before one is chosen. */
  tenant?: Tenant
}

type Reply = object | Promise<object>

export type Route =
  | { method: Method; endpoint: EndpointPath; isPublic: true; handle: (call: Call) => Reply }
  | { method: Method; endpoint: EndpointPath; isPublic: false; handle: (call: SignedInCall) => Reply }

/** Defines a route that requires a session. */
export function route(method: Method, endpoint: EndpointPath, handle: (call: SignedInCall) => Reply): Route {
  return { method, endpoint, isPublic: false, handle }
}

/** Defines a route that works without a session. */
export function publicRoute(method: Method, endpoint: EndpointPath, handle: (call: Call) => Reply): Route {
  return { method, endpoint, isPublic: true, handle }
}

/**
 * An error response. The app recognizes some messages by their text (`src/config/serverMessages.ts`), so these must be
 * the same as those of the real gateways.
 */
export class GatewayError extends Error {
  constructor(
    message: string,
    readonly status: 400 | 401 = 400,
  ) {
    super(message)
  }
}

/** Returns a string or number from a request as text, and any other value as an empty text. */
export function text(value: unknown): string {
  return typeof value === 'string' || typeof value === 'number' ? String(value) : ''
}
