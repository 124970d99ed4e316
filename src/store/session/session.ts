import type { PiniaPlugin, StateTree, Store } from 'pinia'
import { ref } from 'vue'

/** The strings and flags in the state of each module, such as the ID of the selected record. */
export type Choices = Record<string, Record<string, string | boolean>>

let stores = new Set<Store>()
/** Choices from a restored draft, for modules that are created later. */
let restored: Choices = {}
const session = ref(0)

/** Keeps track of the created modules, so that they can be reset. */
export function trackStores(): PiniaPlugin {
  stores = new Set()
  return ({ store }) => {
    stores.add(store)
    restore(store)
  }
}

/** Returns a number that changes with every sign-in and reset, so that responses to an earlier session are ignored. */
export function currentSession(): number {
  return session.value
}

/** Starts a new session. Responses to all earlier requests are then ignored. */
export function beginSession(): void {
  session.value += 1
}

let beforeResetHook = () => {}

/** Sets the function that is called before the store is reset at the end of a session. */
export function onBeforeReset(hook: () => void): void {
  beforeResetHook = hook
}

/** Resets all modules to their initial state. */
export function resetStateStore(): void {
  beforeResetHook()
  beginSession()
  restored = {}
  stores.forEach((store) => store.$reset())
}

/** Modules whose data does not depend on the user's current role. */
const roleIndependentModules = ['app', 'login', 'param', 'coderefer', 'file', 'update', 'speech', 'chat', 'tinodeStore']

/** Clears the records when the user switches to another role. Searches are kept. */
export function resetRecords(): void {
  beginSession()
  restored = {}
  for (const store of stores) {
    if (roleIndependentModules.includes(store.$id)) continue
    const searches = Object.entries(store.$state).filter(([name]) => name.endsWith('SearchData'))
    store.$reset()
    Object.assign(store.$state, Object.fromEntries(searches))
  }
}

/** Returns the choices of all modules except `roleIndependentModules`, for a draft. Records can be loaded again. */
export function getChoices(): Choices {
  const modules = [...stores].filter(({ $id }) => !roleIndependentModules.includes($id))
  return Object.fromEntries(modules.map(({ $id, $state }) => [$id, choicesOf($state)]))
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
  const { [$id]: moduleChoices = {}, ...others } = restored
  restored = others
  // Ignore fields that this release does not have.
  for (const [key, choice] of Object.entries(moduleChoices)) if (key in $state) $state[key] = choice
}
