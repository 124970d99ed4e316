import { AppBus } from '@/store/appBus'
import { RequestError } from '@/store/requestError'
import { showTips, wordTransport } from '@/store/tips'
import { showAlert, type AlertOptions } from '@/util/alert'

/** A refusal gets the screen's own words, a lost connection its name; what was typed stays. */
export function tellRefusal(error: unknown, refusal?: AlertOptions): void {
  if (!(error instanceof RequestError)) throw error
  if (wordTransport(error)) showTips(AppBus.vm, error, { stay: true })
  else if (refusal) showAlert(refusal)
}
