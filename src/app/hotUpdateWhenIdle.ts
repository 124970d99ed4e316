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

/** Newer screens start while the user rests at his home or the login page. If he never does, the next start shows them. */
export async function installHotUpdateWhenIdle(): Promise<void> {
  // Only now can a later release mend whatever is wrong with this one.
  await platform.hotUpdate.confirm().catch(DebugLog.log)
  if (!(await chcpChecVersion(true, BuildInfo.CHCP_CONTENT_URL))) return
  while (!isIdle()) await new Promise((go) => setTimeout(go, POLL_INTERVAL_MS))
  await platform.hotUpdate.restart()
}

/** Whether the user is where a start leads him, and has nothing open, filled in or under way. */
function isIdle(): boolean {
  const isHome = navigation.currentRoute() === useLoginStore().getHomeRoute
  return isHome && !hasLayers() && !hasRunningAction() && !Object.keys(readDraftParts()).length
}
