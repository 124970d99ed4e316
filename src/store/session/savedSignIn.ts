import { LocalStore } from '@/util/localStore'
import { AppBus } from '../appBus'
import type { AccountToken } from '../records/account'

/** The data that the next start needs to continue the session. */
interface SavedSignIn {
  token: string
  expire: string
  /** Empty for an account without a plant. */
  tid: string | null
}

/**
 * Saves the sign-in for the next start. All tabs of a browser share the storage: a new sign-in replaces that of another
 * user, but a renewed token or a change of the plant (`isNew` is false) does not.
 */
export function saveSignIn(account: AccountToken, plant: { tid: string; tname: string }, isNew = false): void {
  if (!isNew && isOtherUsersSignIn()) return
  LocalStore.set('accountOID', account.accountOID)
  LocalStore.set('expire', account.expire)
  LocalStore.set('tid', plant.tid)
  LocalStore.set('tname', plant.tname)
  // Save the token last, because other tabs adopt the sign-in as soon as the token changes.
  LocalStore.set('token', account.token)
}

/** Returns true if the saved sign-in belongs to another user, who is signed in in another tab. */
export function isOtherUsersSignIn(): boolean {
  const account = getSignedInAccount()
  const owner = LocalStore.get('accountOID')
  return Boolean(account && owner && owner !== account.accountOID)
}

/**
 * Returns the sign-in of this tab's user, with the latest token that any tab has saved. Before a user has signed in in
 * this tab, returns the saved sign-in.
 */
export function getSignIn(): SavedSignIn {
  const account = getSignedInAccount()
  const token = LocalStore.get('token')
  if (account && (!token || isOtherUsersSignIn())) return { ...account, tid: AppBus.vm.getUserTenantID() }
  return { token: token ?? '', expire: LocalStore.get('expire') ?? '', tid: LocalStore.get('tid') }
}

/** Switches to the token that another tab has saved. Returns false if that token is for another plant. */
export function adoptNewToken(): boolean {
  const account = getSignedInAccount()
  if (!account) return true
  const { token, expire, tid } = getSignIn()
  if (tid !== AppBus.vm.getUserTenantID()) return false
  AppBus.vm.setLoginSuccess({ value: { ...account, token, expire } })
  return true
}

/** Returns the account that is signed in in this tab. */
export function getSignedInAccount(): AccountToken | undefined {
  const { vm } = AppBus
  // While only the login page has loaded, this member is missing and no user is signed in.
  return 'getAccountInfo' in vm ? vm.getAccountInfo() : undefined
}
