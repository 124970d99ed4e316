import { EditionFlags } from '@/config/editions'
import { tellMovedOn } from '@/store/requests/sent'

/** Whether a form may be used for a record in this state; if not, the user is told. */
export function servesState<S extends string>(state: S, states: readonly S[]): boolean {
  return servesRecord(states.includes(state))
}

/** A record may have changed since the last screen offered the form. Developers may use any form. */
export function servesRecord(isServed: boolean): boolean {
  if (EditionFlags.isDev || isServed) return true
  tellMovedOn()
  return false
}
