import { readonly, ref } from 'vue'
import { withLostStyles } from './lostStyles'

type Client = typeof import('./client')

const loaded = ref(false)
let client: Promise<Client> | undefined

/** False while only the login page has loaded. */
export const clientLoaded = readonly(loaded)

async function fetchClient(): Promise<Client> {
  // Packages call what older web views lack.
  if (!('structuredClone' in globalThis)) await import('@/util/olderWebViews')
  return import('./client')
}

/** Loads everything behind the login page: while the user types, or at once if he has signed in before. */
export function loadClient(): Promise<Client> {
  client ??= withLostStyles(fetchClient).then(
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
