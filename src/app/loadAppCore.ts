import { readonly, ref } from 'vue'
import { retryFailedStyles } from './retryStyles'

type AppCore = typeof import('./appCore')

const isLoaded = ref(false)
let appCore: Promise<AppCore> | undefined

/** Whether the rest of the app has loaded. At first, only the login page has. */
export const isAppCoreLoaded = readonly(isLoaded)

async function importAppCore(): Promise<AppCore> {
  // Some packages use functions that older web views lack.
  if (!('structuredClone' in globalThis)) await import('@/util/polyfills')
  return import('./appCore')
}

/** Loads everything except the login page: while the user signs in, or at once if there is a saved sign-in. */
export function loadAppCore(): Promise<AppCore> {
  appCore ??= retryFailedStyles(importAppCore).then(
    (module) => {
      isLoaded.value = true
      return module
    },
    (error) => {
      appCore = undefined
      throw error
    },
  )
  return appCore
}
