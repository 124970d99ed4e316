import { readonly, ref } from 'vue'
import { withLostStyles } from './lostStyles'

type Client = typeof import('./client')

const loaded = ref(false)
let client: Promise<Client> | undefined

/** False while the login page stands alone. */
export const clientLoaded = readonly(loaded)

/** Everything behind the login page: it comes while somebody types, or at once for who has signed in before. */
export function loadClient(): Promise<Client> {
  client ??= withLostStyles(() => import('./client')).then(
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
