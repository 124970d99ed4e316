import type { Store } from 'pinia'
import { ref } from 'vue'

let stores: readonly Store[] = []
const session = ref(0)

/** Names the stores that a reset puts back. */
export function trackStores(all: readonly Store[]): void {
  stores = all
}

/** Changes with every reset: a request begun before it belongs to an ended session. */
export function currentSession(): number {
  return session.value
}

/** Puts the whole store back to its initial state. */
export function resetStateStore(): void {
  session.value += 1
  stores.forEach((store) => store.$reset())
}

/** Rejection of a request whose session ended meanwhile: nobody is told and nothing goes on. */
export class SessionEnded extends Error {
  constructor() {
    super('session ended')
  }
}
