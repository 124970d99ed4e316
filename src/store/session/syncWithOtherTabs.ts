import { LocalStore } from '@/util/localStore'
import { endSession } from './endSession'
import { getOwnAccount, adoptNewToken } from './savedSignIn'

/** A user's tabs share his sign-in: who renews it in one goes on in all, and who signs out in one is signed out in all. */
export function syncWithOtherTabs({ key, newValue }: StorageEvent): void {
  const own = getOwnAccount()?.accountOID
  if (key === 'token') adoptNewToken()
  // He may have signed in again before this tab hears of it.
  if (key === 'signedOut' && own && newValue === own && LocalStore.get('accountOID') !== own) endSession()
}

/**
 * Signs a user out in his other tabs, which hear of each change in the storage. It keeps nothing of this. Where a sign-in was
 * refused, each tab finds out by itself, and says why.
 */
export function signOutOtherTabs(account?: string): void {
  if (!account) return
  LocalStore.set('signedOut', account)
  LocalStore.remove('signedOut')
}
