import { BuildInfo } from '@/config/editions'
import { chcpChecVersion } from '@/flow/steps/hotUpdate'
import { platform } from '@/platform'
import { useLoginStore } from '@/store/modules/login'
import { isActing } from '@/store/requests/underWay'
import { DebugLog } from '@/util/debugLog'
import { hasLayers } from '@/ui/layers'
import { navigation } from './navigation'
import { readParts } from './useSavepoint'

const BETWEEN_LOOKS = 1000

/** Newer screens start while the user rests at his home or the login page. If he never does, the next start shows them. */
export async function lookForNewScreens(): Promise<void> {
  // Only now can a later release mend whatever is wrong with this one.
  await platform.hotUpdate.confirm().catch(DebugLog.log)
  if (!(await chcpChecVersion(true, BuildInfo.CHCP_CONTENT_URL))) return
  while (!isAtRest()) await new Promise((go) => setTimeout(go, BETWEEN_LOOKS))
  await platform.hotUpdate.restart()
}

/** Whether the user is where a start leads him, and has nothing open, filled in or under way. */
function isAtRest(): boolean {
  const isHome = navigation.currentRoute() === useLoginStore().getHomeRoute
  return isHome && !hasLayers() && !isActing() && !Object.keys(readParts()).length
}
