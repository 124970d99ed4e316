import { platform } from '@/platform'
import { LocalStore } from '@/util/localStore'
import { AppBus } from '../appBus'
import { ChatConnection } from '@/platform/chat/client'
import { isOtherUsersSignIn, getSignIn } from './savedSignIn'
import { unregisterPush } from './unregisterPush'
import { useAppStore } from '../modules/app'
import { showTips } from '../requests/tips'
import { resetStateStore } from './session'

/**
 * Signs the user out and opens the login page. Clears the user's data on this device, apart from some settings that
 * local storage keeps on purpose, such as the last phone number. If another user has signed in in another tab, the
 * stored data is theirs and remains.
 *
 * If the user has not signed out themselves, pass the reason: a message of the user service or another key with the
 * prefix "login:" in `MessageCatalogue`. It is shown until the user taps, who may not be looking at the phone now.
 */
export function endSession(reason?: string): void {
  if (getSignIn().token) void unregisterPush()
  if (!isOtherUsersSignIn()) LocalStore.restore()
  ChatConnection.leave?.()
  resetApp()
  if (reason) {
    showTips(AppBus.vm, { type: 'localError', prefix: 'login:', text: reason })
    useAppStore().setSnackBar({ value: { untilTap: true } })
  }
  AppBus.vm.openRoute('pwdlogin', undefined, { replace: true })
}

/** Stops polling for messages and resets the store. The platform is set again, because it belongs to the device. */
export function resetApp(): void {
  const app = useAppStore()
  clearInterval(app.getTimer)
  const { snackbar } = app
  resetStateStore()
  // Keep the snackbar, which may be showing why the session has ended.
  app.setSnackBar({ value: snackbar })
  app.setPlatform(platform.device.platform)
}
