import type { PiniaPlugin, StateTree, Store } from 'pinia'
import { ref } from 'vue'

/** Ids, other texts and flags by which modules know what the user's screens are about. */
export type Choices = Record<string, Record<string, string | boolean>>

let stores = new Set<Store>()
/** Choices of the previous client, for modules that are created later. */
let restored: Choices = {}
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

let beforeResetHook = () => {}

/** Calls `act` whenever a session ends, while the store still holds all of it. */
export function onBeforeReset(act: () => void): void {
  beforeResetHook = act
}

/** Puts the whole store back to its initial state. */
export function resetStateStore(): void {
  beforeResetHook()
  beginSession()
  restored = {}
  stores.forEach((store) => store.$reset())
}

/** Modules that belong to the sign-in, not to a role. */
const signInModules = ['app', 'login', 'param', 'coderefer', 'file', 'update', 'speech', 'chat', 'tinodeStore']

/** Clears the records of one role before the user goes on in another; his searches stay. */
export function resetRecords(): void {
  beginSession()
  restored = {}
  for (const store of stores) {
    if (signInModules.includes(store.$id)) continue
    const searches = Object.entries(store.$state).filter(([name]) => name.endsWith('SearchData'))
    store.$reset()
    Object.assign(store.$state, Object.fromEntries(searches))
  }
}

/** What the user's screens are about. Texts and flags are choices; everything else in a module loads again. */
export function getChoices(): Choices {
  const held = [...stores].filter(({ $id }) => !signInModules.includes($id))
  return Object.fromEntries(held.map(({ $id, $state }) => [$id, choicesOf($state)]))
}

function choicesOf(state: StateTree): Choices[string] {
  const isChoice = (value: unknown) => typeof value === 'boolean' || (value && typeof value === 'string')
  return Object.fromEntries(Object.entries(state).filter(([, value]) => isChoice(value)))
}

export function restoreChoices(choices: Choices): void {
  restored = choices
  stores.forEach(restore)
}

function restore({ $id, $state }: { $id: string; $state: StateTree }): void {
  const { [$id]: mine = {}, ...others } = restored
  restored = others
  // Another release may keep other fields.
  for (const [key, choice] of Object.entries(mine)) if (key in $state) $state[key] = choice
}
