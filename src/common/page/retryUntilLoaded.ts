import { hasNoServiceResponse } from '@/store/requests/requestError'
import { DebugLog } from '@/util/debugLog'
import { MINUTE_MS, useTimedRefresh } from './useTimedRefresh'

/**
 * Adds retries to a request that a screen does not repeat regularly, for example for settings. If there is no response,
 * `load` runs again every minute and as soon as the device is back online. An error response from the service is not
 * retried.
 */
export function retryUntilLoaded(load: () => Promise<unknown>): () => Promise<void> {
  let shouldRetry = false
  async function attempt(): Promise<void> {
    try {
      await load()
      shouldRetry = false
    } catch (error) {
      shouldRetry = hasNoServiceResponse(error)
      DebugLog.log(error)
    }
  }
  useTimedRefresh(attempt, MINUTE_MS, () => shouldRetry)
  return attempt
}
