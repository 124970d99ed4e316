import { useParamStore } from '@/store/modules/param'
import { DebugLog } from '@/util/debugLog'

/** Reloads the plant's booking periods; until they arrive, or if they do not, the known ones apply. */
export function useBookingPeriods(): void {
  void useParamStore().fetchParamOrderBookDurationTime().catch(DebugLog.log)
}
