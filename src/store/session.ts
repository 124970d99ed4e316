import type { PiniaPlugin, Store } from 'pinia'
import { ref } from 'vue'

let stores = new Set<Store>()
const session = ref(0)

/** Follows which modules have come to life: a reset puts them back. */
export function trackStores(): PiniaPlugin {
  stores = new Set()
  return ({ store }) => void stores.add(store)
}

/** Changes with every sign-in and reset: a request begun before belongs to an ended session. */
export function currentSession(): number {
  return session.value
}

/** Makes void what was asked before, such as an older sign-in. */
export function beginSession(): void {
  session.value += 1
}

/** Puts the whole store back to its initial state. */
export function resetStateStore(): void {
  beginSession()
  stores.forEach((store) => store.$reset())
}

/** The modules that belong to the sign-in, whatever the role. */
const ofSignIn = ['app', 'login', 'param', 'coderefer', 'file', 'update', 'speech', 'chat', 'tinodeStore']

/** Forgets what was asked and found in one role, before the user goes on in another; what he looks for there stays. */
export function resetRecords(): void {
  beginSession()
  for (const store of stores) {
    if (ofSignIn.includes(store.$id)) continue
    const searches = Object.entries(store.$state).filter(([name]) => name.endsWith('SearchData'))
    store.$reset()
    Object.assign(store.$state, Object.fromEntries(searches))
  }
}
