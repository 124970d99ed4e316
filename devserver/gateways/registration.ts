import { listRows, recordOf } from '../query'
import { publicRoute, GatewayError, route, text, type Route, type SignedInCall } from '../route'
import type { Registration, User } from '../world/types'
import type { World } from '../world/world'
import { checkCode } from './smsCodes'

/** Accounts, and applications to join a plant. Most callers have no account yet, so most routes are public. */
export const registration: Route[] = [
  publicRoute('PUT', 'AUTH_NEW_URL', ({ world, body }) => {
    checkCode(world, text(body.mobileNo), text(body.vcode))
    addUser(world, text(body.mobileNo), text(body.name), text(body.password))
    return {}
  }),

  publicRoute('GET', 'AUTH_REGISTER_URL', ({ world, query }) => ({
    data: world.jobs.rows.filter(({ type }) => type === query.type).map(({ name, sid }) => ({ name, sid })),
  })),

  publicRoute('POST', 'AUTH_REGISTER_URL', ({ world, body }) => {
    const tenant = world.tenants.find(body.tid)
    const job = world.jobs.find(body.appJobSid)
    if (!tenant || !job) throw new GatewayError('not found')
    addApplication(world, {
      tid: tenant.tid,
      tenantName: tenant.tenantName,
      mobileNo: text(body.mobileNo),
      name: text(body.name),
      job: job.name,
      detail: text(body.detail),
      remark: text(body.remark),
    })
    return {}
  }),

  /** Applications from the edition zel. They also create the account if there is none. */
  publicRoute('POST', 'AUTH_SUGGESTION_PIC_URL', ({ world, body }) => {
    const mobileNo = text(body.mobileNo)
    const tenant = world.tenants.find(body.tenantId)
    if (body.tenantId && !tenant) throw new GatewayError('not found')
    const existingUser = world.users.rows.find((user) => user.mobileNo === mobileNo)
    if (existingUser) checkPassword(world, existingUser, text(body.password))
    else checkCode(world, mobileNo, text(body.vcode))
    addApplication(world, {
      tid: tenant?.tid ?? '',
      tenantName: tenant?.tenantName ?? text(body.tenantRegName),
      mobileNo,
      name: text(body.name),
      job: '',
      detail: '{}',
      remark: '',
    })
    if (!existingUser) addUser(world, mobileNo, text(body.name), text(body.password))
    return {}
  }),

  route('GET', 'AUTH_USER_REGISTERS_URL/:mobileNo', listApplications),
  route('GET', 'USER_STONE_REGISTERS/:mobileNo', listApplications),

  publicRoute('GET', 'AUTH_TENANTS_URL', ({ world, query }) => {
    // The filter also matches the beginning of a province's name.
    const { province, ...filter } = recordOf(query.filter)
    const rows = world.tenants.rows.filter((tenant) => tenant.province.startsWith(text(province)))
    return listRows(rows, { ...query, filter })
  }),
  publicRoute('GET', 'AUTH_TENANTS_BY_KEYWORD_URL', ({ world, query }) =>
    listRows(
      world.tenants.rows.filter(({ tenantType }) => tenantType === 1),
      { keyword: query.keyword, filter: recordOf(query.filter) },
      { keywordFields: ['tenantName', 'shortName'] },
    ),
  ),
]

function addUser(world: World, mobileNo: string, name: string, password: string): void {
  if (world.users.rows.some((user) => user.mobileNo === mobileNo)) throw new GatewayError('account already exists')
  if (!password) throw new GatewayError('password is empty')
  const id = world.users.newID()
  world.users.add({ id, name, mobileNo, avatar: '', sign: '', needResetPsw: false, tids: [], roles: [], rights: [] })
  world.credentials.set(id, password)
}

function addApplication(
  world: World,
  application: Omit<Registration, 'sid' | 'state' | 'createTime' | 'updateTime'>,
): void {
  const hasPending = world.registrations.rows.some(
    ({ mobileNo, state }) => mobileNo === application.mobileNo && state === 'pending',
  )
  if (hasPending) throw new GatewayError('this mobile has initiated an application')
  world.registrations.add({
    ...application,
    sid: world.registrations.newID(),
    state: 'pending',
    createTime: world.clock.text(),
    updateTime: '',
  })
}

/** Users who already have an account confirm their identity with their password instead of an SMS code. */
function checkPassword(world: World, user: User, password: string): void {
  const refusal = world.credentials.checkPassword(user.id, password, '', world.clock.now().getTime())
  if (refusal) throw new GatewayError(refusal)
}

function listApplications({ world, user, params, query }: SignedInCall): object {
  if (user.mobileNo !== params.mobileNo) throw new GatewayError('access denied')
  return listRows(
    world.registrations.rows.filter(({ mobileNo }) => mobileNo === user.mobileNo),
    { sort: '-createTime', ...query },
  )
}
