import { RequestError } from '@/store/requests/requestError'
import { dayFromToday } from '@/util/dateUtil'
import { DebugLog } from '@/util/debugLog'
import { useTimedRefresh } from './useTimedRefresh'

const MINUTE = 60_000

/**
 * On screens that stay open past midnight, forgets what was true of yesterday and loads anew. A load without an answer is
 * tried again. What the service refuses waits until the user asks for it himself, or for the next day. Returns the same
 * load for all other times.
 */
export function onNewDay(load: () => Promise<unknown>, forget = () => {}): () => Promise<void> {
  let day = dayFromToday()
  let isDue = false

  async function attempt(): Promise<void> {
    try {
      await load()
      isDue = false
    } catch (error) {
      isDue = !(error instanceof RequestError) || error.isUnanswered
      DebugLog.log(error)
    }
  }
  useTimedRefresh(
    () => {
      if (day !== dayFromToday()) forget()
      day = dayFromToday()
      return attempt()
    },
    MINUTE,
    () => isDue || day !== dayFromToday(),
  )
  return attempt
}
