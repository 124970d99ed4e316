import { useAppStore } from '@/store/modules/app'
import { RequestError } from '@/store/requests/requestError'
import { showTips, findConnectionMessage } from '@/store/requests/tips'
import { notify } from '@/store/notify'
import { showAlert, type AlertOptions } from '@/ui/alert'

/**
 * Tells the user about a failed request. If the server has refused it, shows `refusal`, or nothing if that is omitted.
 */
export function notifyError(error: unknown, refusal?: AlertOptions | string): void {
  if (!(error instanceof RequestError)) throw error
  if (error.hasNoServiceResponse || findConnectionMessage(error)) showTips(useAppStore(), error)
  else if (typeof refusal === 'string') notify(refusal)
  else if (refusal) showAlert(refusal)
}
