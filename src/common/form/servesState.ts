import { EditionFlags } from '@/config/editions'
import { tellMovedOn } from '@/store/requests/moves'

/** Whether a form is meant for a record in this state; if not, the user is told. */
export function servesState<S extends string>(state: S, states: readonly S[]): boolean {
  return servesRecord(states.includes(state))
}

/** The record has moved on since the last screen offered the form. Developers may try any. */
export function servesRecord(isServed: boolean): boolean {
  if (EditionFlags.isDev || isServed) return true
  tellMovedOn()
  return false
}
