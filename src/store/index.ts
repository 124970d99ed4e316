import { createPinia, type Pinia } from 'pinia'
import { trackStores } from './session/session'

/** Creates the store. Each module is created when it is first used. */
export function createStateStore(): Pinia {
  return createPinia().use(trackStores())
}
