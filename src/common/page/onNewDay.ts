import { dayFromToday } from '@/util/dateUtil'
import { MINUTE, useTimedRefresh } from './useTimedRefresh'

/** Calls `begin` on screens that stay open past midnight, to forget what was true of yesterday and to load anew. */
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
