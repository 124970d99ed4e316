import { browserPlatform } from './browser'
import type { Platform } from './types'

export * from './errors'
export type * from './types'

/** The device that the app runs on. Don't read it while modules load, because `startPlatform` may replace it. */
export let platform: Platform = browserPlatform

/** Replaces the device, and returns the new one. */
export function setPlatform<T extends Platform>(device: T): T {
  platform = device
  return device
}

/** Detects the device and starts it, which fires "deviceready". Add the listener for this event first. */
export async function startPlatform(): Promise<void> {
  // The condition is written out here so that builds can leave out the simulated phone.
  if (import.meta.env.DEV || import.meta.env.VITE_SIMULATED_PHONE === 'true') {
    const { phoneFromUrl } = await import('./simulated/phoneFromUrl')
    const phone = phoneFromUrl(location.search)
    if (phone) setPlatform(phone)
  }
  // Only the native apps define this global variable.
  if ('Capacitor' in globalThis) setPlatform((await import('./capacitor')).phonePlatform)
  // Let the app finish mounting first.
  await new Promise((resolve) => setTimeout(resolve))
  await platform.start()
}
