import { LocalStore } from '@/util/localStore'
import { AppBus } from '../appBus'
import type { AccountToken } from '../records/account'

/** What the next start needs to sign in again. */
interface SavedSignIn {
  token: string
  expire: string
  /** Empty for an account without a plant. */
  tid: string | null
}

/** All tabs of a browser share one storage: another user's sign-in stays in it, unless this one is new. */
export function saveSignIn(account: AccountToken, plant: { tid: string; tname: string }, isNew = false): void {
  if (!isNew && isOtherUsersSignIn()) return
  LocalStore.set('accountOID', account.accountOID)
  LocalStore.set('expire', account.expire)
  LocalStore.set('tid', plant.tid)
  LocalStore.set('tname', plant.tname)
  // Other tabs take the token over as soon as it is there.
  LocalStore.set('token', account.token)
}

/** Whether the storage holds the sign-in of another user, who works in another tab. */
export function isOtherUsersSignIn(): boolean {
  const account = getOwnAccount()
  const owner = LocalStore.get('accountOID')
  return Boolean(account && owner && owner !== account.accountOID)
}

/** The sign-in of this tab's user, as last renewed by any tab; before anybody has signed in here, the kept one. */
export function getSignIn(): SavedSignIn {
  const account = getOwnAccount()
  const token = LocalStore.get('token')
  if (account && (!token || isOtherUsersSignIn())) return { ...account, tid: AppBus.vm.getUserTenantID() }
  return { token: token ?? '', expire: LocalStore.get('expire') ?? '', tid: LocalStore.get('tid') }
}

/** Goes on with the token that another tab has stored; false if that one is for another plant. */
export function adoptNewToken(): boolean {
  const account = getOwnAccount()
  if (!account) return true
  const { token, expire, tid } = getSignIn()
  if (tid !== AppBus.vm.getUserTenantID()) return false
  AppBus.vm.setLoginSuccess({ value: { ...account, token, expire } })
  return true
}

export function getOwnAccount(): AccountToken | undefined {
  const { vm } = AppBus
  // Nobody is signed in while only the login page has loaded.
  return 'getAccountInfo' in vm ? vm.getAccountInfo() : undefined
}
