import { navigation } from '@/app/navigation'
import { EditionFlags } from '@/config/editions'
import { notifyConflict } from '@/store/requests/outcome'
import { Abandoned } from '@/store/requests/context'

/**
 * Ends a form, and what was to be sent by it, when its record has moved on to a state that it does not serve: the user
 * is told and led back. Developers may use any form.
 */
export function requireSupportedState(isSupported: boolean): void {
  if (EditionFlags.isDev || isSupported) return
  notifyConflict()
  navigation.goBack()
  throw new Abandoned()
}
