import { navigation } from '@/app/navigation'
import { EditionFlags } from '@/config/editions'
import { notifyConflict } from '@/store/requests/updateRequests'
import { Abandoned } from '@/store/requests/context'

/**
 * Leaves a screen if its record was deleted or has changed to a state that the screen doesn't support: shows a message,
 * goes back, and throws `Abandoned`, so that the caller stops. The edition Dev accepts every state.
 */
export function requireSupportedState(isSupported: boolean): void {
  if (EditionFlags.isDev || isSupported) return
  notifyConflict()
  navigation.goBack()
  throw new Abandoned()
}
