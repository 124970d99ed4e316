import type { Platform } from '../types'

let held: WakeLockSentinel | undefined

export const wakeLock: Platform['keepAwake'] = {
  async start() {
    if (!navigator.wakeLock) return
    await hold()
    // The browser releases the lock whenever the page is hidden.
    document.addEventListener('visibilitychange', () => void hold())
  },
}

/** If the browser refuses, for example because the battery is low, the screen turns off as usual. */
async function hold(): Promise<void> {
  if (document.visibilityState !== 'visible' || (held && !held.released)) return
  held = await navigator.wakeLock.request('screen').catch(() => undefined)
}
