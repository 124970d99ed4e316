import { computed, type ComputedRef } from 'vue'
import { funcGetAppDispVersion } from '@/flow/steps/appUpdate'
import { useUpdateStore } from '@/store/modules/update'
import { DebugLog } from '@/util/debugLog'

/** Returns the version number that users see, and reads it again for each screen that shows it. */
export function useDisplayVersion(): ComputedRef<string> {
  const update = useUpdateStore()
  funcGetAppDispVersion().catch(DebugLog.log)
  return computed(() => update.getAppDispVersion)
}
