import { admitsEdition, BuildInfo } from '@/config/editions'
import { checkUpdateSource } from '@/platform/updateChecks'
import { AppBus } from '@/store/appBus'
import type { Tenant } from '@/store/records/account'
import { Abandoned, captureContext } from '@/store/requests/context'
import { showAlert } from '@/ui/alert'
import { LocalStore } from '@/util/localStore'
import { chcpChecVersion } from '../steps/hotUpdate'

/**
 * Checks whether this build can open a plant. If it can't, the app on a phone installs the plant's own screens and
 * restarts, unless the user has left the screen meanwhile. If there are no such screens, it tells the user that the
 * plant can't be opened and changes nothing.
 */
export async function openTenant(tenant: Tenant): Promise<'open' | 'moving' | 'refused'> {
  const { name, appAccessablePlatform, updateUrl } = tenant
  if (admitsEdition(appAccessablePlatform)) return 'open'
  const inBrowser = AppBus.vm.getPlatform() === 'browser'
  if (inBrowser || !updateUrl) return refuse(`不能访问${name}，请前往合适域名`)
  if (updateUrl === BuildInfo.CHCP_CONTENT_URL || !checkUpdateSource(updateUrl))
    return refuse(`不能访问${name}，租户信息配置异常`)
  const isWanted = captureContext({ ofScreen: true })
  const moves = await chcpChecVersion(true, updateUrl, () => {
    if (!isWanted()) throw new Abandoned()
    saveTenant(tenant)
  })
  if (moves) return 'moving'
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
