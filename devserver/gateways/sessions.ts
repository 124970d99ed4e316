import { randomBytes } from 'node:crypto'
import { GatewayError } from '../route'
import type { Session, Tenant, User } from '../world/types'
import type { World } from '../world/world'

const TOKEN_LIFETIME_MS = 7 * 86_400_000

/** Signs a user in and ends their other sessions. */
export function startSession(world: World, user: User, tid: string): Session {
  endSessions(world, user, 'account login from other device')
  return world.sessions.add({
    token: randomBytes(24).toString('hex'),
    userID: user.id,
    tid,
    expire: world.clock.text(TOKEN_LIFETIME_MS),
  })
}

export function endSessions(world: World, user: User, reason: string): void {
  for (const session of world.sessions.rows) if (session.userID === user.id) session.endReason ??= reason
}

/** Returns the session of a token, or throws if the token is not valid. */
export function checkToken(world: World, token: string): { session: Session; user: User; tenant?: Tenant } {
  if (!token) throw new GatewayError('token is expired', 401)
  const session = world.sessions.find(token)
  if (!session || session.endReason)
    throw new GatewayError(session?.endReason ?? 'account login from other device', 401)
  if (Date.parse(session.expire) <= world.clock.now().getTime()) throw new GatewayError('token is expired', 401)
  const user = world.users.find(session.userID)
  if (!user) throw new GatewayError('account not found', 401)
  return { session, user, tenant: world.tenants.find(session.tid) }
}
