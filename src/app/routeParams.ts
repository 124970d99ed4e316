import { shallowRef } from 'vue'
import type { RouteParams } from '@/store/screenParams'

/** The current screen's parameters, kept up to date by the router's hooks. */
export const currentParams = shallowRef<object>({})

/**
 * Returns the parameters that the previous screen has passed to this one. They are available again when the user comes
 * back. After a reload, they are lost, unless a draft of the screen is restored. Even then, objects are missing.
 */
export function routeParams<R extends keyof RouteParams>(): Partial<RouteParams[R]> {
  return currentParams.value as Partial<RouteParams[R]>
}

/** Returns a parameter that starts an action, and removes it, so that coming back does not repeat the action. */
export function consumeParam<R extends keyof RouteParams>(
  name: keyof RouteParams[R],
): RouteParams[R][keyof RouteParams[R]] | undefined {
  const params = routeParams<R>()
  const value = params[name]
  params[name] = undefined
  return value
}
