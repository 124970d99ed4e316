import { useRmcmanufacturerStore } from '@/store/modules/rmcmanufacturer'
import { DebugLog } from '@/util/debugLog'

/** Reloads the plant's record in the background, for screens that show its phone number or location. */
export function refreshPlant(): void {
  void useRmcmanufacturerStore().fetchRmcmanufacturer().catch(DebugLog.log)
}
