import { useParamStore } from '@/store/modules/param'
import { DebugLog } from '@/util/debugLog'

/** Asks anew how the plant divides its day; until the answer, and without one, the periods at hand name the times. */
export function useBookingPeriods(): void {
  void useParamStore().fetchParamOrderBookDurationTime().catch(DebugLog.log)
}
