import { shallowRef } from 'vue'
import type { RouteParams } from '@/store/screenParams'

/** The current screen's parameters, kept up to date by the router's hooks. */
export const currentParams = shallowRef<object>({})

/** What the last screen passed to this one. It is there again on the way back, but lost on a reload. */
export function routeParams<R extends keyof RouteParams>(): Partial<RouteParams[R]> {
  return currentParams.value as Partial<RouteParams[R]>
}

/** Something that this screen is to do at once. It is given only once, so that the way back does not do it again. */
export function consumeParam<R extends keyof RouteParams>(
  name: keyof RouteParams[R],
): RouteParams[R][keyof RouteParams[R]] | undefined {
  const params = routeParams<R>()
  const taken = params[name]
  params[name] = undefined
  return taken
}
