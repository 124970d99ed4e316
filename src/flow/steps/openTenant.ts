import { admitsEdition, BuildInfo } from '@/config/editions'
import { checkUpdateSource } from '@/platform/updateChecks'
import { AppBus } from '@/store/appBus'
import type { Tenant } from '@/store/modules/login'
import { showAlert } from '@/util/alert'
import { LocalStore } from '@/util/localStore'
import { chcpChecVersion } from './hotUpdate'

/**
 * Whether a plant opens in this build. If not, a phone gets the plant's own screens, which start with it at once;
 * without such screens the plant is refused by name, and everything stays as it was.
 */
export async function openTenant(tenant: Tenant): Promise<'open' | 'moving' | 'refused'> {
  const { name, appAccessablePlatform, updateUrl } = tenant
  if (admitsEdition(appAccessablePlatform)) return 'open'
  const inBrowser = AppBus.vm.getPlatform() === 'browser'
  if (inBrowser || !updateUrl) return refuse(`不能访问${name}，请前往合适域名`)
  if (updateUrl === BuildInfo.CHCP_CONTENT_URL || !checkUpdateSource(updateUrl))
    return refuse(`不能访问${name}，租户信息配置异常`)
  if (await chcpChecVersion(true, updateUrl, () => keepTenant(tenant))) return 'moving'
  return refuse(`暂时不能访问${name}，请稍后再试`)
}

/** The plant of the next token. */
function keepTenant({ tid, name }: Tenant): void {
  LocalStore.set('tid', tid)
  LocalStore.set('tname', name)
}

function refuse(message: string): 'refused' {
  showAlert({ title: '访问搅拌站', message, kind: 'error' })
  return 'refused'
}
