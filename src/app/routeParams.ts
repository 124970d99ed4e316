import { shallowRef } from 'vue'
import type { RouteParams } from '@/store/screenParams'

/** The current screen's parameters, kept up to date by the router's hooks. */
export const heldParams = shallowRef<object>({})

/** The record that the last screen passed to this one; lost on a reload and on the way back. */
export function routeParams<R extends keyof RouteParams>(): Partial<RouteParams[R]> {
  return heldParams.value as Partial<RouteParams[R]>
}
