import { shallowRef } from 'vue'

/** What the current screen was given; the router's hooks keep it. */
export const heldParams = shallowRef<object>({})

/** The record that the last screen handed to this one; gone after a reload and on the way back. */
export function routeParams<T extends object>(): Partial<T> {
  return heldParams.value as Partial<T>
}
