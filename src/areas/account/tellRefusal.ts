import { useAppStore } from '@/store/modules/app'
import { RequestError } from '@/store/requests/requestError'
import { showTips, wordTransport } from '@/store/requests/tips'
import { tell } from '@/store/tell'
import { showAlert, type AlertOptions } from '@/ui/alert'

/** Shows a lost answer by its usual message, and a refusal in the screen's own words, if it has any. */
export function tellRefusal(error: unknown, refusal?: AlertOptions | string): void {
  if (!(error instanceof RequestError)) throw error
  if (error.isUnanswered || wordTransport(error)) showTips(useAppStore(), error)
  else if (typeof refusal === 'string') tell(refusal)
  else if (refusal) showAlert(refusal)
}
