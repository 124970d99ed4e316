import { AppBus } from '@/store/appBus'
import { RequestError } from '@/store/requests/requestError'
import { showTips, wordTransport } from '@/store/requests/tips'
import { tell } from '@/store/tell'
import { showAlert, type AlertOptions } from '@/util/alert'

/** A refusal gets the screen's own words, in an alert or the message above; a lost connection its name. What was typed stays. */
export function tellRefusal(error: unknown, refusal?: AlertOptions | string): void {
  if (!(error instanceof RequestError)) throw error
  if (wordTransport(error)) showTips(AppBus.vm, error)
  else if (typeof refusal === 'string') tell(refusal)
  else if (refusal) showAlert(refusal)
}
