import { admitsEdition, BuildInfo } from '@/config/editions'
import { checkUpdateSource } from '@/platform/updateChecks'
import { AppBus } from '@/store/appBus'
import type { Tenant } from '@/store/records/account'
import { Abandoned, captureContext } from '@/store/requests/context'
import { showAlert } from '@/ui/alert'
import { LocalStore } from '@/util/localStore'
import { chcpChecVersion } from '../steps/hotUpdate'

/**
 * Checks whether this edition can open a plant. If it can't, installs the plant's own screens on phones. Returns:
 *
 * - "ready": the caller can now open the plant
 * - "restarting": the app has installed the plant's own screens and restarts
 * - "refused": the plant can't be opened, and the user has been told
 *
 * If the user leaves the screen during the download, nothing is installed, and the promise rejects with `Abandoned`.
 */
export async function prepareTenant(tenant: Tenant): Promise<'ready' | 'restarting' | 'refused'> {
  const { name, appAccessablePlatform, updateUrl } = tenant
  if (admitsEdition(appAccessablePlatform)) return 'ready'
  const inBrowser = AppBus.vm.getPlatform() === 'browser'
  if (inBrowser || !updateUrl) return refuse(`不能访问${name}，请前往合适域名`)
  if (updateUrl === BuildInfo.CHCP_CONTENT_URL || !checkUpdateSource(updateUrl))
    return refuse(`不能访问${name}，租户信息配置异常`)
  const isCurrent = captureContext({ ofScreen: true })
  const isInstalling = await chcpChecVersion(true, updateUrl, () => {
    if (!isCurrent()) throw new Abandoned()
    saveTenant(tenant)
  })
  if (isInstalling) return 'restarting'
  return refuse(`暂时不能访问${name}，请稍后再试`)
}

/** Saves the plant that the app opens after its restart. */
function saveTenant({ tid, name }: Tenant): void {
  LocalStore.set('tid', tid)
  LocalStore.set('tname', name)
}

function refuse(message: string): 'refused' {
  showAlert({ title: '访问搅拌站', message, kind: 'error' })
  return 'refused'
}
