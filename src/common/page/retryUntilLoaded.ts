import { hasNoServiceResponse } from '@/store/requests/requestError'
import { DebugLog } from '@/util/debugLog'
import { MINUTE, useTimedRefresh } from './useTimedRefresh'

/**
 * For what a screen asks only once, such as settings. Returns `load` as the screen calls it: if the answer is lost, it runs
 * again each minute and as soon as the line is back. What the service refuses waits until the user asks for it himself.
 */
export function retryUntilLoaded(load: () => Promise<unknown>): () => Promise<void> {
  let isLost = false
  async function attempt(): Promise<void> {
    try {
      await load()
      isLost = false
    } catch (error) {
      isLost = hasNoServiceResponse(error)
      DebugLog.log(error)
    }
  }
  useTimedRefresh(attempt, MINUTE, () => isLost)
  return attempt
}
