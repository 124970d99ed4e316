import type { Platform } from '../types'

let lock: WakeLockSentinel | undefined

export const wakeLock: Platform['keepAwake'] = {
  async start() {
    if (!navigator.wakeLock) return
    await requestLock()
    // The browser releases the lock whenever the page is hidden.
    document.addEventListener('visibilitychange', () => void requestLock())
  },
}

/** If the browser refuses, for example because the battery is low, the screen turns off as usual. */
async function requestLock(): Promise<void> {
  if (document.visibilityState !== 'visible' || (lock && !lock.released)) return
  lock = await navigator.wakeLock.request('screen').catch(() => undefined)
}
