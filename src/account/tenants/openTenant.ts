import { admitsEdition, BuildInfo } from '@/config/editions'
import { chcpChecVersion } from '@/flow/steps/hotUpdate'
import { checkUpdateSource } from '@/platform/updateChecks'
import { AppBus } from '@/store/appBus'
import type { Tenant } from '@/store/modules/login'
import { showAlert } from '@/util/alert'
import { LocalStore } from '@/util/localStore'

/**
 * Whether a plant opens in this build. If not, a phone gets the plant's own screens and opens it at the
 * next start; without such screens the plant is refused by name, and everything stays as it was.
 */
export function openTenant({ tid, name, appAccessablePlatform, updateUrl }: Tenant): 'open' | 'moving' | 'refused' {
  if (admitsEdition(appAccessablePlatform)) return 'open'
  const inBrowser = AppBus.vm.getPlatform() === 'browser'
  if (inBrowser || !updateUrl) return refuse(`不能访问${name}，请前往合适域名`)
  if (updateUrl === BuildInfo.CHCP_CONTENT_URL || !checkUpdateSource(updateUrl))
    return refuse(`不能访问${name}，租户信息配置异常`)
  keepTenant({ tid, name })
  void chcpChecVersion(true, updateUrl)
  return 'moving'
}

/** The plant of the next token. */
function keepTenant({ tid, name }: Pick<Tenant, 'tid' | 'name'>): void {
  LocalStore.set('tid', tid)
  LocalStore.set('tname', name)
}

function refuse(message: string): 'refused' {
  showAlert({ title: '访问搅拌站', message, kind: 'error' })
  return 'refused'
}
