import { EditionFlags } from '@/config/editions'
import { showTips } from '@/store/requests/tips'

/** Whether a form is meant for a record in this state; if not, the user is told. Developers may try any. */
export function servesState<S extends string>(state: S, states: readonly S[]): boolean {
  if (EditionFlags.isDev || states.includes(state)) return true
  showTips(undefined, { type: 'localError', prefix: 'router:', text: 'change page abnormally' })
  return false
}
