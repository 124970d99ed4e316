import { dayFromToday } from '@/util/dateUtil'
import { MINUTE, useTimedRefresh } from './useTimedRefresh'

/** Calls `begin` after midnight if the screen is still open, so that it can clear yesterday's data and reload. */
export function onNewDay(begin: () => unknown): void {
  let day = dayFromToday()
  useTimedRefresh(
    async () => {
      day = dayFromToday()
      await begin()
    },
    MINUTE,
    () => day !== dayFromToday(),
  )
}
