import { BuildInfo, EditionFlags } from '@/config/editions'
import { Settings } from '@/config/settings'
import { platform } from '@/platform'
import { readInstalledVersion } from '@/platform/readInstalledVersion'
import { AppBus, type AppVm } from '@/store/appBus'
import { RequestError } from '@/store/requests/requestError'
import { Abandoned } from '@/store/requests/context'
import { notify } from '@/store/notify'
import { showAlert } from '@/ui/alert'
import { DebugLog } from '@/util/debugLog'
import { isDevMode } from '@/util/devMode'
import { LocalStore } from '@/util/localStore'
import { compare } from '@/util/versions'
import { callNextFunc } from '../engine'
import type { Flow } from '../types'
import { autoDownloadAPK, funcClearApkCache, packageName, notifyDownloading } from '../parts/appPackage'

/** Checks for a newer version. The flow doesn't wait for it. */
export function checkAPKUpdateStep(root: AppVm, flow?: Flow): Promise<void> {
  void checkInBackground()
  return callNextFunc(root, flow)
}

async function checkInBackground(): Promise<void> {
  // This must end first, because both functions keep the release that they have loaded in the same place.
  if (isDevMode()) await funcCheckAPKUpdateTest().catch(DebugLog.log)
  if (platform.device.platform !== 'browser') await funcCheckAPKUpdate().catch(showCheckFailure)
}

/** Offers a newer version to the user, or restarts its download if that was interrupted when the app closed. */
export async function funcCheckAPKUpdate(): Promise<void> {
  const root = AppBus.vm
  await funcGetAppServerVersion()
  // The user may have installed the package in another way meanwhile.
  if (!(await isOutdated(root))) return LocalStore.remove('downloadAPKFinish')
  if (platform.device.platform !== 'Android' || !isDownloadUnfinished()) return offerUpdate(root)
  root.setIsUpdateVersion({ value: false })
  return funcDownloadVersion()
}

/** Checks for a newer version at the user's request, so it always shows a result. */
export async function funcClickCheckAPKUpdate(): Promise<void> {
  if (platform.device.platform === 'browser') return
  const root = AppBus.vm
  try {
    await fetchRelease()
    if (!(await isOutdated(root))) notify('当前已是最新版本', 'success')
    else if (!notifyDownloading()) offerUpdate(root)
  } catch (error) {
    DebugLog.log('checkFailed')
    showCheckFailure(error)
  }
}

/**
 * Installs the new version: a downloaded package on Android, or from the App Store on iOS. Very old apps can only open
 * the address in their web view.
 */
export async function funcDownloadVersion(): Promise<void> {
  const installed = LocalStore.get('AppVersion') ?? ''
  if (platform.device.platform === 'Android') {
    const address = AppBus.vm.getAppDownloadUrl()
    if (!address) return
    return installed && !compare('0.1.4', installed) ? autoDownloadAPK() : platform.opener.inWebView(address)
  }
  if (platform.device.platform === 'iOS') {
    const { main, construction } = Settings.iosStorePages
    const page = EditionFlags.isTest || EditionFlags.isTavTest ? construction : main
    if (!page) return notify('未设置应用商店地址')
    return compare('0.1.8', installed) ? platform.opener.inWebView(page) : platform.opener.inSystemBrowser(page)
  }
}

/** Saves the installed version, and the version that users see, which ends with the build number of the screens. */
export async function funcGetAppDispVersion(): Promise<void> {
  const { WEB_VERSION } = BuildInfo
  const installed = await readInstalledVersion()
  const value = installed ? installed + WEB_VERSION.slice(WEB_VERSION.lastIndexOf('.')) : WEB_VERSION
  AppBus.vm.setAppDispVersion({ value })
}

/** Loads the latest release, and deletes the downloaded packages of other versions. */
export async function funcGetAppServerVersion(): Promise<void> {
  await fetchRelease()
  if (platform.device.platform === 'Android') await funcClearApkCache(packageName())
}

/** Logs the latest versions for both platforms. */
export async function funcCheckAPKUpdateTest(): Promise<void> {
  const root = AppBus.vm
  await root.checkAndroidAppVersion()
  DebugLog.log(`AndroidAppServerVersion${root.getAppServerVersion()}`)
  await root.checkIOSAppVersion()
  DebugLog.log(`IOSAppServerVersion${root.getAppServerVersion()}`)
}

function offerUpdate(root: AppVm): void {
  if (platform.device.platform === 'iOS') notify('app需大版本更新，请立即更新到最新版本')
  root.setIsUpdateVersion({ value: true })
}

/** Returns whether a download is running, or was interrupted when the app last closed. */
function isDownloadUnfinished(): boolean {
  return (LocalStore.get('downloadAPKFinish') ?? 'true') !== 'true'
}

async function isOutdated(root: AppVm): Promise<boolean> {
  return compare(root.getAppServerVersion(), await readInstalledVersion())
}

function fetchRelease(): Promise<void> {
  const root = AppBus.vm
  return platform.device.platform === 'iOS' ? root.checkIOSAppVersion() : root.checkAndroidAppVersion()
}

/** Shows why a check failed, unless the request has already shown it. */
function showCheckFailure(error: unknown): void {
  if (error instanceof RequestError || error instanceof Abandoned) return
  DebugLog.log(error)
  showAlert({ title: '检查更新失败', message: String(error), kind: 'error' })
}
