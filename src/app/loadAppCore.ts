import { readonly, ref } from 'vue'
import { retryFailedStyles } from './retryStyles'

type Client = typeof import('./appCore')

const loaded = ref(false)
let client: Promise<Client> | undefined

/** False while only the login page has loaded. */
export const isAppCoreLoaded = readonly(loaded)

async function importAppCore(): Promise<Client> {
  // Packages call what older web views lack.
  if (!('structuredClone' in globalThis)) await import('@/util/polyfills')
  return import('./appCore')
}

/** Loads everything behind the login page: while the user types, or at once if he has signed in before. */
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
