import { ref, watch } from 'vue'
import { runInBackground } from '@/store/requests/background'
import { MINUTE_MS, useTimedRefresh } from './useTimedRefresh'

/** After this time without input, the data on the screen may be outdated. A photo or a short call takes less time. */
const BREAK_MS = 5 * MINUTE_MS

/** The time when the user last came back after a break. */
const lastReturn = ref(-Infinity)
let lastActivity = Date.now()

function onActivity(): void {
  const now = Date.now()
  if (now - lastActivity >= BREAK_MS) lastReturn.value = now
  lastActivity = now
}

// Not `touchstart`: if the reload began before a tap ends, it could move another row under the finger.
for (const event of ['mousemove', 'wheel', 'keydown', 'touchend'])
  window.addEventListener(event, onActivity, { capture: true, passive: true })
document.addEventListener('visibilitychange', () => document.hidden || onActivity())

/**
 * Reloads data in the background when the user comes back after a break: when the app becomes visible, or at the first
 * input in a window that was visible all the time. Repeats this until `getLoadTime` returns a later time, so data that
 * polling has loaded during the break is not loaded again.
 */
export function reloadAfterBreak(reload: () => Promise<unknown>, getLoadTime: () => number): void {
  const isOutdated = () => getLoadTime() < lastReturn.value - BREAK_MS
  const reloadNow = useTimedRefresh(() => runInBackground(reload), MINUTE_MS, isOutdated)
  // Data from an earlier visit may already be outdated when the screen opens.
  watch(lastReturn, () => isOutdated() && void reloadNow(), { immediate: true })
}
