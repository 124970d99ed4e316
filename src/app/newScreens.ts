import { BuildInfo } from '@/config/editions'
import { chcpChecVersion } from '@/flow/steps/hotUpdate'
import { platform } from '@/platform'
import { useLoginStore } from '@/store/modules/login'
import { isActing } from '@/store/requests/sent'
import { DebugLog } from '@/util/debugLog'
import { keepPlace } from './loadAnew'
import { navigation } from './navigation'
import { readParts } from './useSavepoint'

const BETWEEN_LOOKS = 1000

/** Newer screens start when nothing is being sent or filled in. If that never happens, the next start shows them. */
export async function lookForNewScreens(): Promise<void> {
  // Only now can a later release mend whatever is wrong with this one.
  await platform.hotUpdate.confirm().catch(DebugLog.log)
  if (!(await chcpChecVersion(true, BuildInfo.CHCP_CONTENT_URL))) return
  while (isActing() || isFilledIn()) await new Promise((go) => setTimeout(go, BETWEEN_LOOKS))
  const here = navigation.currentRoute()
  if (here !== useLoginStore().getHomeRoute) await keepPlace(here)
  await platform.hotUpdate.restart()
}

function isFilledIn(): boolean {
  return Object.keys(readParts()).length > 0
}
