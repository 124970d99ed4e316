import { platform } from '@/platform'
import { LocalStore } from '@/util/localStore'
import { AppBus } from '../appBus'
import { ChatConnection } from '@/platform/chat/client'
import { isOtherUsersSignIn, getSignIn } from './savedSignIn'
import { unregisterPush } from './unregisterPush'
import { useAppStore } from '../modules/app'
import { resetStateStore } from './session'

/**
 * Signs the user out and opens the login page. Clears the user's data on this device, apart from some settings that
 * local storage keeps on purpose, such as the last phone number. If another user has signed in in another tab, the
 * stored data is theirs and remains.
 */
export function endSession(): void {
  if (getSignIn().token) void unregisterPush()
  if (!isOtherUsersSignIn()) LocalStore.restore()
  ChatConnection.leave?.()
  resetApp()
  AppBus.vm.openRoute('pwdlogin', undefined, { replace: true })
}

/** Stops polling for messages and resets the store. The platform is set again, because it belongs to the device. */
export function resetApp(): void {
  const app = useAppStore()
  clearInterval(app.getTimer)
  const { snackbar } = app
  const { visible, color, text } = snackbar
  resetStateStore()
  // Keep the snackbar, which may be showing why the session has ended.
  app.setSnackBar({ value: { visible, color, text } })
  app.setPlatform(platform.device.platform)
}
