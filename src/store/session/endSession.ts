import { platform } from '@/platform'
import { LocalStore } from '@/util/localStore'
import { AppBus } from '../appBus'
import { ChatConnection } from '@/platform/chat/client'
import { isOtherUsersSignIn, getSignIn } from './savedSignIn'
import { unregisterPush } from './unregisterPush'
import { useAppStore } from '../modules/app'
import { resetStateStore } from './session'

/**
 * Ends the sign-in. Nothing of this user stays for the next one on the phone, apart from what the storage keeps on
 * purpose, such as the last phone number.
 */
export function endSession(): void {
  if (getSignIn().token) void unregisterPush()
  if (!isOtherUsersSignIn()) LocalStore.restore()
  ChatConnection.leave?.()
  resetApp()
  AppBus.vm.openRoute('pwdlogin', undefined, { replace: true })
}

/** Stops the message poll and empties the store; only the platform stays, because it belongs to the phone. */
export function resetApp(): void {
  const app = useAppStore()
  clearInterval(app.getTimer)
  const { snackbar } = app
  const { visible, color, text } = snackbar
  resetStateStore()
  // The snackbar may be showing why the session ends.
  app.setSnackBar({ value: { visible, color, text } })
  app.setPlatform(platform.device.platform)
}
