import { readonly, ref } from 'vue'
import { retryFailedStyles } from './retryStyles'

type FullApp = typeof import('./fullApp')

const isLoaded = ref(false)
let fullApp: Promise<FullApp> | undefined

/** Whether the rest of the app has loaded. At first, only the login page has. */
export const isFullAppLoaded = readonly(isLoaded)

async function importFullApp(): Promise<FullApp> {
  // Some packages use functions that older web views lack.
  if (!('structuredClone' in globalThis)) await import('@/util/polyfills')
  return import('./fullApp')
}

/** Loads the rest of the app, unless it has loaded already. After a failure, the next call tries again. */
export function loadFullApp(): Promise<FullApp> {
  fullApp ??= retryFailedStyles(importFullApp).then(
    (module) => {
      isLoaded.value = true
      return module
    },
    (error) => {
      fullApp = undefined
      throw error
    },
  )
  return fullApp
}
