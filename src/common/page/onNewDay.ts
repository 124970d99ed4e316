import { dayFromToday } from '@/util/dateUtil'
import { MINUTE_MS, useTimedRefresh } from './useTimedRefresh'

/** Calls `callback` after midnight if the screen is still open, for example to clear yesterday's data and reload. */
export function onNewDay(callback: () => unknown): void {
  let day = dayFromToday()
  useTimedRefresh(
    async () => {
      day = dayFromToday()
      await callback()
    },
    MINUTE_MS,
    () => day !== dayFromToday(),
  )
}
