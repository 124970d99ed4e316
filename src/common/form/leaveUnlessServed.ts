import { navigation } from '@/app/navigation'
import { EditionFlags } from '@/config/editions'
import { tellMovedOn } from '@/store/requests/sent'
import { Abandoned } from '@/store/requests/waiting'

/**
 * Ends a form, and what was to be sent by it, when its record has moved on to a state that it does not serve: the user
 * is told and led back. Developers may use any form.
 */
export function leaveUnlessServed(isServed: boolean): void {
  if (EditionFlags.isDev || isServed) return
  tellMovedOn()
  navigation.goBack()
  throw new Abandoned()
}
