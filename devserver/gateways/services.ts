import { route, text, type Route } from '../route'

/** Accounts for the external chat and speech services. */
export const services: Route[] = [
  route('GET', 'IM_ACCOUNT_URL', ({ world, user }) => {
    const account = world.chatAccounts.rows.find(({ owner }) => owner === user.id)
    if (!account) return { data: null }
    const { userID, userName, userAccount, pwd } = account
    return { data: { userID, userName, userAccount, pwd } }
  }),
  route('POST', 'IM_ACCOUNT_URL', ({ world, user, body }) => {
    const existing = world.chatAccounts.rows.find(({ owner }) => owner === user.id)
    if (existing) world.chatAccounts.remove(existing)
    world.chatAccounts.add({
      userID: text(body.userID),
      userName: text(body.userName),
      userAccount: text(body.userAccount),
      pwd: text(body.pwd),
      owner: user.id,
    })
    return {}
  }),

  route('GET', 'FETCH_TTS_TOKEN', () => ({ data: { access_token: 'speech' } })),
]
