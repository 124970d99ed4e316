import { browserPlatform } from './browser'
import type { Platform } from './types'

export * from './errors'
export type * from './types'

/** The device that the client runs on. Read it when needed, not at load: it may still be replaced by a phone. */
export let platform: Platform = browserPlatform

export function usePlatform<Chosen extends Platform>(chosen: Chosen): Chosen {
  platform = chosen
  return chosen
}

/** Called once, after the client has begun to listen for "deviceready", which comes when the page stands. */
export async function startPlatform(): Promise<void> {
  // The condition is spelled out here so that builds can leave out the simulated phone.
  if (import.meta.env.DEV || import.meta.env.VITE_SIMULATED_PHONE === 'true') {
    const { phoneFromUrl } = await import('./simulated/phoneFromUrl')
    const phone = phoneFromUrl(location.search)
    if (phone) usePlatform(phone)
  }
  // Only the phone's shell puts this into the page.
  if ('Capacitor' in globalThis) usePlatform((await import('./capacitor')).phonePlatform)
  await new Promise((go) => setTimeout(go))
  await platform.start()
}
