import { publicRoute, GatewayError, text, type Call, type Route } from '../route'
import { TEST_ACCOUNT } from '../world/seed/people'
import type { Tenant, User } from '../world/types'
import type { World } from '../world/world'
import { checkToken, startSession } from './sessions'
import { checkCode } from './smsCodes'

export const tokens: Route[] = [
  /** Without a user name, the new token replaces that of the caller, for example to open another plant. */
  publicRoute('POST', 'AUTH_TOKEN_NEW_URL', (call) => {
    const tid = text(call.body.tid)
    if (!call.body.username) return createTokenReply(call.world, checkToken(call.world, call.token).user, tid)
    return createTokenReply(call.world, signIn(call), tid)
  }),

  /** Signs a tester in as the user `testusername`, with the name and password of the test account. */
  publicRoute('POST', 'AUTH_TEST_TOKEN_NEW_URL', ({ world, body }) => {
    const refusal =
      body.username === TEST_ACCOUNT
        ? world.credentials.checkPassword(TEST_ACCOUNT, text(body.password), '', world.clock.now().getTime())
        : 'incorrect Username or Password'
    if (refusal) throw new GatewayError(refusal)
    return createTokenReply(world, requireUser(world, text(body.testusername)), text(body.tid))
  }),
]

function signIn({ world, body }: Call): User {
  const user = requireUser(world, text(body.username))
  if (body.vcode) {
    checkCode(world, user.mobileNo, text(body.vcode))
    world.credentials.unlock(user.id)
    return user
  }
  const refusal = world.credentials.checkPassword(
    user.id,
    text(body.password),
    text(body.unlockCode),
    world.clock.now().getTime(),
  )
  if (refusal) throw new GatewayError(refusal)
  return user
}

function requireUser(world: World, mobileNo: string): User {
  const user = world.users.rows.find((one) => one.mobileNo === mobileNo)
  if (!user) throw new GatewayError('user not found')
  return user
}

/**
 * Creates a token for the requested plant. If none is requested (the id is empty or "TEMP"), uses the user's only
 * plant. If the user has several plants or none, the token has no plant.
 */
function createTokenReply(world: World, user: User, requestedTid: string): object {
  const tenants = user.tids.map((tid) => world.tenants.find(tid)).filter((tenant) => tenant !== undefined)
  const plantID = requestedTid === 'TEMP' ? '' : requestedTid
  if (plantID && !user.tids.includes(plantID)) throw new GatewayError('tenant access denied')
  const tid = plantID || (user.tids.length === 1 ? (user.tids[0] ?? '') : '')
  const { token, expire } = startSession(world, user, tid)
  return {
    token,
    expire,
    accountOID: user.id,
    tenants: tenants.map(toTenantSummary),
    mobileNo: user.mobileNo,
    name: user.name,
    avatar: user.avatar,
    updateUrl: world.tenants.find(tid)?.updateUrl ?? '',
  }
}

function toTenantSummary({ tid, name, appAccessablePlatform, updateUrl }: Tenant): object {
  return { tid, name, appAccessablePlatform, updateUrl }
}
