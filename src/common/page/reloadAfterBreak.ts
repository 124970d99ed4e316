import { runInBackground } from '@/store/requests/background'
import { remainingWait } from '@/util/remainingWait'
import { MINUTE_MS, useTimedRefresh } from './useTimedRefresh'

/** Data of this age is reloaded while the user is idle. */
const MAX_AGE_MS = 5 * MINUTE_MS
/** Data of this age is reloaded even while the user moves the mouse or scrolls. */
const MAX_AGE_IN_USE_MS = 2 * MAX_AGE_MS
/** After this time without input, the user is probably not about to tap anything. */
const IDLE_MS = 30_000

let lastInput = Date.now()
for (const event of ['mousemove', 'wheel', 'keydown', 'touchmove', 'touchend'])
  window.addEventListener(event, () => (lastInput = Date.now()), { capture: true, passive: true })

/**
 * Reloads data in the background when it gets old: every few minutes while the screen is visible, and at once when the
 * user comes back to the app or to the screen. It waits for a moment without input, because rows may move.
 *
 * `getLoadTime` returns the time of the last load, so data that polling has just loaded is not loaded again. Until it
 * returns a later time, the reload is repeated every minute and when the device is back online.
 */
export function reloadAfterBreak(reload: () => Promise<unknown>, getLoadTime: () => number): void {
  const isOlderThan = (age: number) => remainingWait(getLoadTime(), age, Date.now()) === 0
  const isIdle = () => remainingWait(lastInput, IDLE_MS, Date.now()) === 0
  const isOutdated = () => isOlderThan(isIdle() ? MAX_AGE_MS : MAX_AGE_IN_USE_MS)
  const reloadNow = useTimedRefresh(() => runInBackground(reload), MINUTE_MS, isOutdated)
  // Data from an earlier visit may already be outdated when the screen opens. The tap that has opened it is no reason to
  // wait.
  if (isOlderThan(MAX_AGE_MS)) void reloadNow()
}
