import type { PiniaPlugin, StateTree, Store } from 'pinia'
import { ref } from 'vue'

let stores = new Set<Store>()
/** Records of the previous client, for modules that are created later. */
let restored: Record<string, StateTree> = {}
const session = ref(0)

/** Keeps track of the modules in use, so that a reset reaches them. */
export function trackStores(): PiniaPlugin {
  stores = new Set()
  return ({ store }) => {
    stores.add(store)
    restore(store)
  }
}

/** Changes with every sign-in and reset, so that answers to an earlier session can be told apart. */
export function currentSession(): number {
  return session.value
}

/** Makes earlier requests void, such as an older sign-in. */
export function beginSession(): void {
  session.value += 1
}

/** Puts the whole store back to its initial state. */
export function resetStateStore(): void {
  beginSession()
  restored = {}
  stores.forEach((store) => store.$reset())
}

/** Modules that belong to the sign-in, not to a role. */
const ofSignIn = ['app', 'login', 'param', 'coderefer', 'file', 'update', 'speech', 'chat', 'tinodeStore']

/** Clears the records of one role before the user goes on in another; his searches stay. */
export function resetRecords(): void {
  beginSession()
  restored = {}
  for (const store of stores) {
    if (ofSignIn.includes(store.$id)) continue
    const searches = Object.entries(store.$state).filter(([name]) => name.endsWith('SearchData'))
    store.$reset()
    Object.assign(store.$state, Object.fromEntries(searches))
  }
}

/** What the user's screens have loaded and chosen. */
export function heldRecords(): Record<string, StateTree> {
  const held = [...stores].filter(({ $id }) => !ofSignIn.includes($id))
  return Object.fromEntries(held.map(({ $id, $state }) => [$id, $state]))
}

export function giveBackRecords(records: Record<string, StateTree>): void {
  restored = records
  stores.forEach(restore)
}

function restore({ $id, $state }: { $id: string; $state: StateTree }): void {
  const { [$id]: mine = {}, ...others } = restored
  restored = others
  // Another release may keep other fields.
  for (const key of Object.keys($state)) if (key in mine) $state[key] = mine[key]
}
