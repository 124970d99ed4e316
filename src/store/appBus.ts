import type { RouteName } from '@/config/routeNames'
import type { StoreFacade } from './facade'
import type { ParamsOf } from './routeParams'

/** Getting about, as the shell offers it to the store, the steps and the screens. */
export interface Navigation {
  /** Opens a screen by name. The parameters reach that screen alone and never the address. */
  openRoute<R extends RouteName>(name: R, params?: ParamsOf<R>, options?: { replace?: boolean }): void
  goBack(): void
  currentRoute(): RouteName | undefined
  /** Loads the client anew at its start address, where the start-up check decides. */
  restart(): void
}

/** The root as everything below it sees it: the store's members under their plain names, and navigation. */
export type AppVm = StoreFacade & Navigation

/** Reached at call time only; the shell sets it before anything runs. */
export const AppBus = {} as { vm: AppVm }
