import { listRows } from '../query'
import { publicRoute, GatewayError, route, text, type Route, type SignedInCall } from '../route'
import type { User } from '../world/types'
import { endSessions } from './sessions'
import { checkCode } from './smsCodes'

/** Returns the id that requests to the `pqe` gateway send as `userId`. */
export const pqeUserID = (userID: string): string => `pqe-${userID}`
/** Returns the id that the gateway's repair services use for the same user. */
export const repairUserID = (userID: string): string => `rabc-${userID}`

export const users: Route[] = [
  route('GET', 'CURRENT_TOKEN_USER_URL', ({ user, session }) => ({
    data: {
      id: user.id,
      userID: pqeUserID(user.id),
      rabcUserId: repairUserID(user.id),
      name: user.name,
      mobileNo: user.mobileNo,
      tid: session.tid,
      avatar: user.avatar,
      sign: user.sign,
      roles: user.roles,
      rights: user.rights,
      needResetPsw: user.needResetPsw,
    },
  })),

  route('PUT', 'USERS_URL/:id', (call) => {
    const user = requireOwnRecord(call)
    const changes = Object.fromEntries(
      (['mobileNo', 'name', 'avatar'] as const).flatMap((field) =>
        call.body[field] === undefined ? [] : [[field, text(call.body[field])]],
      ),
    )
    const isTaken = call.world.users.rows.some((other) => other !== user && other.mobileNo === changes.mobileNo)
    if (isTaken) throw new GatewayError('mobile number already exists')
    Object.assign(user, changes)
    return changes
  }),

  route('PUT', 'USERS_URL/:id/actions/update-password/new', (call) => {
    const user = requireOwnRecord(call)
    const { world, body } = call
    if (body.vcode) checkCode(world, user.mobileNo, text(body.vcode))
    else if (!world.credentials.matches(user.id, text(body.oldPassword))) {
      throw new GatewayError('incorrect Username or Password')
    }
    if (!body.password) throw new GatewayError('password is empty')
    world.credentials.set(user.id, text(body.password), text(body.unlockCode))
    user.needResetPsw = false
    return {}
  }),

  route('GET', 'CURRENT_TOKEN_USER_SIGN_URL', ({ user }) => ({ data: user.sign })),
  route('PUT', 'USER_USER_SIGN_URL/:id', (call) => {
    const user = requireOwnRecord(call)
    user.sign = text(call.body.sign)
    return { data: { sign: user.sign } }
  }),

  /** Suggestions are not stored. Developers find them in the request log at `/__test__/requests`. */
  route('POST', 'USER_SUGGESTION_URL', () => ({})),

  publicRoute('POST', 'AUTH_ACTIONS_CHECK_EXIST_NEW_URL', ({ world, body }) => ({
    data: world.users.rows.some((user) => user.mobileNo === body.mobileNo),
  })),

  route('DELETE', 'AUTH_ACCOUNT_URL', ({ world, user, body }) => {
    if (body.mobileNo !== user.mobileNo) throw new GatewayError('access denied')
    checkCode(world, user.mobileNo, text(body.vcode))
    endSessions(world, user, 'account not found')
    world.credentials.remove(user.id)
    world.users.remove(user)
    return {}
  }),

  route('GET', 'USERS_LIST_URL', ({ world, session, query }) => {
    const colleagues = world.users.rows.filter(({ tids }) => tids.includes(session.tid))
    const requested =
      query.id === undefined ? colleagues : colleagues.filter(({ id }) => [query.id].flat().includes(id))
    return listRows(requested.map(toListedUser), query)
  }),
]

function requireOwnRecord({ user, params }: SignedInCall): User {
  if (params.id !== user.id) throw new GatewayError('access denied')
  return user
}

function toListedUser({ id, name, mobileNo, avatar, roles }: User): object {
  const job_code = roles.flatMap((role) => jobs[role.name] ?? [])
  const role_name = roles.map((role) => role.name)
  return { id, name, mobileNo, avatar, roles, role_name, job_code, state: 1, is_System: false }
}

const jobs: Readonly<Record<string, string>> = { 司机端: 'mixer_driver', 泵送端: 'pumpman', 接管端: 'plumber' }
