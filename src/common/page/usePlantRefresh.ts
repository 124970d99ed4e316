import { useRmcmanufacturerStore } from '@/store/modules/rmcmanufacturer'
import { retryUntilLoaded } from './retryUntilLoaded'

/**
 * Returns a function that reloads the plant's record in the background, for screens that show its phone number or
 * location.
 */
export function usePlantRefresh(): () => void {
  const load = retryUntilLoaded(() => useRmcmanufacturerStore().fetchRmcmanufacturer())
  return () => void load()
}
