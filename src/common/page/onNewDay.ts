import { RequestError } from '@/store/requests/requestError'
import { dayFromToday } from '@/util/dateUtil'
import { useTimedRefresh } from './useTimedRefresh'

const MINUTE = 60_000

/**
 * On screens that stay open past midnight, forgets what was true of yesterday and loads anew. A load without an answer is
 * tried again. What the service refuses waits until the user asks for it himself, or for the next day.
 */
export function onNewDay(load: () => Promise<unknown>, forget = () => {}): void {
  let day = dayFromToday()
  let isDue = false

  async function loadAnew(): Promise<void> {
    if (day !== dayFromToday()) forget()
    day = dayFromToday()
    try {
      await load()
      isDue = false
    } catch (error) {
      isDue = !(error instanceof RequestError) || error.isUnanswered
      throw error
    }
  }
  useTimedRefresh(loadAnew, MINUTE, () => isDue || day !== dayFromToday())
}
