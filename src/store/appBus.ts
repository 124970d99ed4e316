import type { RouteName } from '@/config/routeNames'
import type { StoreFacade } from './facade'
import type { ParamsOf } from './screenParams'

/** The navigation functions for the store, the flow steps and the screens. */
export interface Navigation {
  /** Opens a screen by name. The parameters are passed only to that screen, and do not appear in the URL. */
  openRoute<R extends RouteName>(name: R, params?: ParamsOf<R>, options?: { replace?: boolean }): void
  goBack(): void
  currentRoute(): RouteName | undefined
  /** Reloads the app at its start page, which checks the sign-in. */
  restart(): void
}

/** The members of all modules in the facade under their plain names, and the navigation functions. */
export type AppVm = StoreFacade & Navigation

/** Use it only inside functions, because `vm` is set during startup. */
export const AppBus = {} as { vm: AppVm }
