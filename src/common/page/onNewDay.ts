import { dayFromToday } from '@/util/dateUtil'
import { useTimedRefresh } from './useTimedRefresh'

const MINUTE = 60_000

/** Loads anew when the day changes, on screens that stay open past midnight. A load that fails is tried again. */
export function onNewDay(load: () => Promise<unknown>): void {
  let loadedOn = dayFromToday()
  async function loadAnew(): Promise<void> {
    const today = dayFromToday()
    await load()
    loadedOn = today
  }
  useTimedRefresh(loadAnew, MINUTE, () => loadedOn !== dayFromToday())
}
