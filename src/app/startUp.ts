import { platform, startPlatform } from '@/platform'
import { deviceEvents } from '@/platform/events'
import { useAppStore } from '@/store/modules/app'
import { forgetLastTap } from '@/ui/accidentalTaps'
import { showAlert, showToast } from '@/ui/alert'
import { DebugLog } from '@/util/debugLog'
import { LocalStore } from '@/util/localStore'
import { notifyChunkLoadError } from './reloadApp'
import { loadFullApp } from './loadFullApp'
import { closeTopLayer } from '@/ui/layers'
import { canGoBack, navigation, router } from './navigation'
import { confirmDiscard } from './useDraft'
import { updateViewHeight } from './viewSize'

const EXIT_CONFIRM_MS = 3000

/** Registers the handlers for events of the device and the window. Called when the app is mounted. */
export function startUp(): void {
  deviceEvents.addEventListener('deviceready', () => void onDeviceReady().catch(DebugLog.log), { once: true })
  deviceEvents.addEventListener('resume', onResume)
  deviceEvents.addEventListener('backbutton', eventBackButton)
  deviceEvents.addEventListener('chcp_updateInstalled', chcp_updateInstalledCB)
  document.addEventListener('touchstart', () => void platform.audio.unlock().catch(() => undefined), { once: true })
  // Some web views apply `:active` styles only if the page has a touch listener.
  document.body.addEventListener('touchstart', () => undefined, { passive: true })
  window.addEventListener('orientationchange', updateViewHeight)
  window.addEventListener('resize', updateViewHeight)
  void startPlatform()
}

export async function onDeviceReady(): Promise<void> {
  const { device, splash, keepAwake } = platform
  const onPhone = device.platform !== 'browser'
  if (onPhone) void loadFullApp().then((fullApp) => fullApp.installHotUpdateWhenIdle(), DebugLog.log)
  useAppStore().setPlatform(device.platform)
  // Sent to the server when the user signs in. Browsers have no device ID, so they send a fixed text instead.
  if (device.id) LocalStore.set('deviceUUId', device.id)
  else if (LocalStore.get('deviceUUId') === null) LocalStore.set('deviceUUId', 'WeChat Application')
  void splash.hide().catch(DebugLog.log)
  if (onPhone) void keepAwake.start().catch(DebugLog.log)

  await router.isReady()
  if (navigation.currentRoute() === 'root') await leaveStartPage()
}

/** Continues the saved session with the user's first screen, or opens the login page. */
async function leaveStartPage(): Promise<void> {
  const fullApp = await loadFullApp().catch(() => notifyChunkLoadError())
  await fullApp?.mCheckAndRefresh()
}

export function onResume(): void {
  if (platform.device.platform !== 'browser') void platform.iconBadge.clear().catch(DebugLog.log)
  if (LocalStore.get('token')) void loadFullApp().then(({ mCheck }) => mCheck(), DebugLog.log)
}

/**
 * Handles the phone's back button: closes the topmost layer, or else goes back. On a home screen, or without a previous
 * screen, the first press only shows a warning and removes this handler for three seconds. Without it, `platform`
 * closes the app at the next press.
 */
export function eventBackButton(event: Event): void {
  event.preventDefault()
  forgetLastTap()
  if (closeTopLayer()) return
  if (canGoBack() && navigation.currentRoute() !== useAppStore().getHomePageRoute)
    return confirmDiscard(navigation.goBack)
  void showToast('再点击一次退出!').catch(DebugLog.log)
  deviceEvents.removeEventListener('backbutton', eventBackButton)
  setTimeout(() => deviceEvents.addEventListener('backbutton', eventBackButton), EXIT_CONFIRM_MS)
}

function chcp_updateInstalledCB(): void {
  showAlert({ title: '自动更新', message: '已成功为您安装最新版本', kind: 'success', closesAfter: 1500 })
}
