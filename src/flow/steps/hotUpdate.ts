import { admitsEdition, BuildInfo } from '@/config/editions'
import { HotUpdateError, platform } from '@/platform'
import { checkUpdateSource } from '@/platform/updateChecks'
import { AppBus, type AppVm } from '@/store/appBus'
import { waitForChanges } from '@/store/requests/inFlight'
import { Abandoned } from '@/store/requests/context'
import { notify } from '@/store/notify'
import { showAlert } from '@/ui/alert'
import { DebugLog } from '@/util/debugLog'
import { isDevMode } from '@/util/devMode'
import { callNextFunc } from '../engine'
import type { Flow } from '../types'
import { refuseTenant } from '../parts/refuseTenant'

/** The user sees no message for this code. Only a simulated phone can report it: the app's own codes are -1 to -3. */
const SILENT_CODE = -16

/**
 * Checks for new screens. If the account has its own update source, the flow waits for it. If that source has new
 * screens, the app installs them and restarts. Otherwise, the flow continues only if the user's plant admits this
 * edition.
 */
export async function funcCheckCHCPUpdate(root: AppVm, flow?: Flow): Promise<void> {
  if (platform.device.platform !== 'browser') {
    const source = root.getAccountInfo()?.updateUrl ?? ''
    const installation = chcpChecVersion(true, source)
    if (!isBuiltIn(source)) {
      if (await installation) return
      const tenant = root.getUserTenants()?.find(({ tid }) => tid === root.getUserTenantID())
      if (tenant && !admitsEdition(tenant.appAccessablePlatform)) return refuseTenant(tenant)
    }
  }
  return callNextFunc(root, flow)
}

/**
 * Downloads and installs new screens from `source`, or from the built-in source if it's empty. Resolves to true if it
 * has installed any. Calls `prepare` before installing them. Screens from the built-in source are used from the next
 * start on. For any other source the app restarts at once, because the user is waiting for these screens.
 */
export async function chcpChecVersion(showLoading: boolean, source: string, prepare?: () => void): Promise<boolean> {
  const chcpUrl = source || BuildInfo.CHCP_CONTENT_URL
  if (!chcpUrl) return false
  if (!checkUpdateSource(chcpUrl)) {
    notify('更新地址不可信，已停止更新')
    return false
  }
  const hideSpinner = showLoading && !isBuiltIn(source) ? showSpinner() : undefined
  try {
    const isNew = await platform.hotUpdate.fetch(`${chcpUrl}/chcp.json`)
    if (isNew) {
      prepare?.()
      await platform.hotUpdate.install()
      if (!isBuiltIn(source)) {
        await waitForChanges()
        await platform.hotUpdate.restart()
      }
    }
    return isNew
  } catch (error) {
    if (error instanceof Abandoned) throw error
    reportUpdateError(error, source)
    return false
  } finally {
    hideSpinner?.()
  }
}

function isBuiltIn(source: string): boolean {
  return !source || source === BuildInfo.CHCP_CONTENT_URL
}

function showSpinner(): () => void {
  const showLoadingLabel = isDevMode() ? '正在下载版本，请耐心等待' : '加载中......'
  AppBus.vm.setIsShowLoading({ value: true, showLoadingLabel })
  return () => AppBus.vm.setIsShowLoading({ value: false })
}

function reportUpdateError(error: unknown, source: string): void {
  DebugLog.log(error)
  if (!(error instanceof HotUpdateError)) return
  const { code, description } = error
  if (isDevMode()) showAlert({ title: `fetchUpdateCallback: ${code} ${description}` })
  if (!isBuiltIn(source) && code !== SILENT_CODE) {
    notify(`如果不能成功切换搅拌站，请重启APP，编号：${code}`, 'info')
  }
}
