import { platform } from '@/platform'
import { LocalStore } from '@/util/localStore'
import { AppBus } from './appBus'
import { ChatConnection } from './chatClient'
import { useAppStore } from './modules/app'
import type { RequestError } from './requests/requestError'
import { showTips } from './requests/tips'
import { resetStateStore } from './session'

/**
 * Ends the sign-in wherever it ends: nothing of this user stays for the next one on the phone, apart
 * from what the storage keeps on purpose, such as the last phone number.
 */
export function endSession(options: { forgetTenant?: boolean } = {}): void {
  if (options.forgetTenant) {
    LocalStore.remove('tid')
    LocalStore.remove('tname')
  }
  LocalStore.restore()
  ChatConnection.client?.leave()
  resetClient()
  AppBus.vm.openRoute('pwdlogin', undefined, { replace: true })
}

/** Refusals of the user himself, whatever was asked: only a new sign-in helps. */
const SIGN_IN_AGAIN = [
  'tenant access denied',
  'please switch to actual tenant',
  'incorrect Username or Password',
  'user password changed',
  'account not found',
  'account login from other device',
  'token is expired',
]

/** Ends the sign-in when the refusal says that it counts no more; the reason is on show then. */
export function endRefusedSession(error: RequestError): boolean {
  // Behind an expired token some servers name the time.
  const text = SIGN_IN_AGAIN.find((words) => `${error.serverMessage} `.startsWith(`${words} `))
  if (!text) return false
  showTips(AppBus.vm, { type: 'localError', prefix: 'login:', text })
  endSession({ forgetTenant: true })
  return true
}

/** Stops the message poll and empties the store; the platform is the phone's, not the user's. */
export function resetClient(): void {
  const app = useAppStore()
  clearInterval(app.getTimer)
  const { snackbar } = app
  const { visible, color, text } = snackbar
  resetStateStore()
  // The reason for the end may be on show just now.
  app.setSnackBar({ value: { visible, color, text } })
  app.setPlatform(platform.device.platform)
}
