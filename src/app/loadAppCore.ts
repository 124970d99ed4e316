import { readonly, ref } from 'vue'
import { retryFailedStyles } from './retryStyles'

type Client = typeof import('./appCore')

const loaded = ref(false)
let client: Promise<Client> | undefined

/** False while only the login page has loaded. */
export const isAppCoreLoaded = readonly(loaded)

async function importAppCore(): Promise<Client> {
  // Some packages use functions that older web views lack.
  if (!('structuredClone' in globalThis)) await import('@/util/polyfills')
  return import('./appCore')
}

/** Loads the rest of the app. This happens while the user signs in, or at once if there is a saved sign-in. */
export function loadAppCore(): Promise<Client> {
  client ??= retryFailedStyles(importAppCore).then(
    (module) => {
      loaded.value = true
      return module
    },
    (error) => {
      client = undefined
      throw error
    },
  )
  return client
}
