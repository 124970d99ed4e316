import { navigation } from '@/app/navigation'
import { EditionFlags } from '@/config/editions'
import { notifyConflict } from '@/store/requests/updateRequests'
import { Abandoned } from '@/store/requests/context'

/**
 * Closes a form if its record has changed to a state that the form doesn't support: shows a message, goes back, and
 * throws `Abandoned`, so that the caller sends nothing. The edition Dev accepts every state.
 */
export function requireSupportedState(isSupported: boolean): void {
  if (EditionFlags.isDev || isSupported) return
  notifyConflict()
  navigation.goBack()
  throw new Abandoned()
}
