import { navigation } from '@/app/navigation'
import { EditionFlags } from '@/config/editions'
import { isOwnMove, tellArrived, tellMovedOn } from '@/store/requests/sent'
import { Abandoned, waitFor } from '@/store/requests/waiting'

/**
 * Ends a form, and what was to be sent by it, when its record has moved on to a state that it does not serve: the user
 * is told and led back. That may be the work of his own last try. Developers may use any form.
 */
export async function leaveUnlessServed(isServed: boolean): Promise<void> {
  if (EditionFlags.isDev || isServed) return
  const isHere = waitFor({ ofScreen: true })
  const isOwn = await isOwnMove()
  if (isHere()) {
    if (isOwn) tellArrived()
    else tellMovedOn()
    navigation.goBack()
  }
  throw new Abandoned()
}
