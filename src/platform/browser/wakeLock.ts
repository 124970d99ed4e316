import type { Platform } from '../types'

let held: WakeLockSentinel | undefined

export const wakeLock: Platform['keepAwake'] = {
  async start() {
    if (!navigator.wakeLock) return
    await hold()
    // The browser takes the lock away whenever the page is out of sight.
    document.addEventListener('visibilitychange', () => void hold())
  },
}

/** A refusal, as on a low battery, leaves the screen to its usual time. */
async function hold(): Promise<void> {
  if (document.visibilityState !== 'visible' || (held && !held.released)) return
  held = await navigator.wakeLock.request('screen').catch(() => undefined)
}
