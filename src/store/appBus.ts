import type { RouteName } from '@/config/routeNames'
import type { StoreFacade } from './facade'
import type { ParamsOf } from './screenParams'

/** Navigation as the shell offers it to the store, the steps and the screens. */
export interface Navigation {
  /** Opens a screen by name. The parameters reach only that screen, and never the address. */
  openRoute<R extends RouteName>(name: R, params?: ParamsOf<R>, options?: { replace?: boolean }): void
  goBack(): void
  currentRoute(): RouteName | undefined
  /** Reloads the client at its start address, where the sign-in is checked. */
  restart(): void
}

/** The root component as everything below it sees it: the store's members under their plain names, and navigation. */
export type AppVm = StoreFacade & Navigation

/** Use it only inside functions: the shell sets `vm` while the client starts. */
export const AppBus = {} as { vm: AppVm }
