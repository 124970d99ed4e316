import { route, type Route } from '../route'
import type { World } from '../world/world'
import { requireRecord } from './plantRecords'

/** Finds people to chat with and their accounts. */
export const chats: Route[] = [
  route('POST', 'IM_ACCOUNT_USERS_URL', ({ world, body }) => accountsOf(world, [body.userOIDs].flat())),
  /** Returns the chat accounts of an order's site staff and salesmen. */
  route('POST', 'IM_ACCOUNT_ORDER_URL', (call) => {
    const { contractID } = requireRecord(call, call.world.orders, { id: call.body.taskID })
    const project = call.world.projects.find(contractID)
    const onSite = [...(project?.constructionManager ?? []), ...(project?.constructionMember ?? [])]
    const salesmen = project?.salesman ?? []
    return accountsOf(call.world, [
      ...onSite.map(({ contactID }) => contactID),
      ...salesmen.map(({ userID }) => userID),
    ])
  }),

  /** Lists the roles that the user can chat with. On this server, these are all roles. */
  route('GET', 'CONFIG_CONFIG_DTL_URL', ({ world, query }) => {
    const data = rolesOf(world.users.rows).map(({ name }) => ({ code: query.code, config_item_value: name }))
    return { data, total: data.length }
  }),
  route('GET', 'ROLES_URL', ({ world }) => {
    const data = rolesOf(world.users.rows)
    return { data, total: data.length }
  }),
]

/** Like the real service, returns the passwords too, and null for users without an account. */
function accountsOf({ chatAccounts }: World, ids: readonly unknown[]): object {
  return { imAccounts: ids.map((id) => chatAccounts.rows.find(({ owner }) => owner === id) ?? null) }
}

function rolesOf(users: { roles: { name: string }[] }[]): { name: string }[] {
  return [...new Set(users.flatMap(({ roles }) => roles.map(({ name }) => name)))].map((name) => ({ name }))
}
