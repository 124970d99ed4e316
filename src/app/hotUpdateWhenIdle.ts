import { BuildInfo } from '@/config/editions'
import { chcpChecVersion } from '@/flow/steps/hotUpdate'
import { platform } from '@/platform'
import { useLoginStore } from '@/store/modules/login'
import { hasRunningAction } from '@/store/requests/inFlight'
import { DebugLog } from '@/util/debugLog'
import { hasLayers } from '@/ui/layers'
import { navigation } from './navigation'
import { readDraftParts } from './useDraft'

const POLL_INTERVAL_MS = 1000

/**
 * Installs a hot update, and restarts the app when the user is idle on the home screen or the login page. If that does
 * not happen, the next start uses the update.
 */
export async function installHotUpdateWhenIdle(): Promise<void> {
  // The phone rolls back screens that the app does not confirm. Confirm them only now, when the app works well enough
  // to install the next update.
  await platform.hotUpdate.confirm().catch(DebugLog.log)
  if (!(await chcpChecVersion(true, BuildInfo.CHCP_CONTENT_URL))) return
  while (!isIdle()) await new Promise((resolve) => setTimeout(resolve, POLL_INTERVAL_MS))
  await platform.hotUpdate.restart()
}

/**
 * Whether the user is on the home screen of their role group or on the login page, with no open layer, running action or
 * unsaved input.
 */
function isIdle(): boolean {
  const isHome = navigation.currentRoute() === useLoginStore().getHomeRoute
  return isHome && !hasLayers() && !hasRunningAction() && !Object.keys(readDraftParts()).length
}
