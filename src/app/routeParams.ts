import { shallowRef } from 'vue'
import type { RouteParams } from '@/store/routeParams'

/** What the current screen was given; the router's hooks keep it. */
export const heldParams = shallowRef<object>({})

/** The record that the last screen handed to this one; gone after a reload and on the way back. */
export function routeParams<R extends keyof RouteParams>(): Partial<RouteParams[R]> {
  return heldParams.value as Partial<RouteParams[R]>
}
