import { LocalStore } from '@/util/localStore'
import { endSession } from './endSession'
import { getSignedInAccount, adoptNewToken } from './savedSignIn'

/**
 * Handles a change that another tab has made in local storage. Adopts a renewed token, and signs out after the same
 * user has signed out in the other tab.
 */
export function syncWithOtherTabs({ key, newValue }: StorageEvent): void {
  const accountOID = getSignedInAccount()?.accountOID
  if (key === 'token') adoptNewToken()
  // Skip this if the user has already signed in again.
  if (key === 'signedOut' && accountOID && newValue === accountOID && LocalStore.get('accountOID') !== accountOID)
    endSession()
}

/**
 * Signs the user out in all other tabs. They get an event for each change in local storage, so the value can be removed
 * at once. This is not needed when the server refuses the token: each tab then notices it and shows the reason.
 */
export function signOutOtherTabs(account?: string): void {
  if (!account) return
  LocalStore.set('signedOut', account)
  LocalStore.remove('signedOut')
}
