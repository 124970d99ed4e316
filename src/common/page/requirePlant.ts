import { useRmcmanufacturerStore } from '@/store/modules/rmcmanufacturer'
import { DebugLog } from '@/util/debugLog'

/** Reloads the plant's record. Screens that show its phone number or location don't wait for it. */
export function requirePlant(): void {
  void useRmcmanufacturerStore().fetchRmcmanufacturer().catch(DebugLog.log)
}
