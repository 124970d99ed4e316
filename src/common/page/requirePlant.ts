import { useRmcmanufacturerStore } from '@/store/modules/rmcmanufacturer'
import { DebugLog } from '@/util/debugLog'

/** Loads the plant's record anew. Screens with its telephone or its place draw without waiting for it. */
export function requirePlant(): void {
  void useRmcmanufacturerStore().fetchRmcmanufacturer().catch(DebugLog.log)
}
