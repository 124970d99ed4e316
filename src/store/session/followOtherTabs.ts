import { LocalStore } from '@/util/localStore'
import { endSession } from './endSession'
import { ownAccount, takeNewToken } from './keptSignIn'

/** A user's tabs share his sign-in: who renews it in one goes on in all, and who signs out in one is signed out in all. */
export function followOtherTabs({ key, oldValue, newValue }: StorageEvent): void {
  if (key === 'token') takeNewToken()
  const own = ownAccount()?.accountOID
  const hasSignedOut = key === 'accountOID' && !newValue && oldValue === own
  // He may have signed in again before this tab hears of it.
  if (hasSignedOut && LocalStore.get('accountOID') !== own) endSession()
}
