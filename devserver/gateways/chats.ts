import { route, type Route } from '../route'

/** Who can be chatted with. */
export const chats: Route[] = [
  /** As the real service does, it sends the passwords along. */
  route('POST', 'IM_ACCOUNT_USERS_URL', ({ world, body }) => ({
    imAccounts: [body.userOIDs].flat().map((id) => world.chatAccounts.rows.find(({ owner }) => owner === id) ?? null),
  })),

  /** Everybody may write to everybody: each role is named as one to talk to. */
  route('GET', 'CONFIG_CONFIG_DTL_URL', ({ world, query }) => {
    const data = rolesOf(world.users.rows).map(({ name }) => ({ code: query.code, config_item_value: name }))
    return { data, total: data.length }
  }),
  route('GET', 'ROLES_URL', ({ world }) => {
    const data = rolesOf(world.users.rows)
    return { data, total: data.length }
  }),
]

function rolesOf(people: { roles: { name: string }[] }[]): { name: string }[] {
  return [...new Set(people.flatMap(({ roles }) => roles.map(({ name }) => name)))].map((name) => ({ name }))
}
