import type { Component } from 'vue'
import {
  createRouter,
  createWebHashHistory,
  isNavigationFailure,
  NavigationFailureType,
  type RouteRecordNameGeneric,
} from 'vue-router'
import { routePath, type RouteName } from '@/config/routeNames'
import { AppBus, type Navigation } from '@/store/appBus'
import { leaveScreen } from '@/store/requests/context'
import { currentSession } from '@/store/session/session'
import { closeOpenQuestion } from '@/ui/alert'
import { DebugLog } from '@/util/debugLog'
import { blockTaps } from '@/ui/blockTaps'
import { clearScrollPosition } from '@/util/scrollPosition'
import { LocalStore } from '@/util/localStore'
import KroNetworkError from './KroNetworkError.vue'
import KroRoot from './KroRoot.vue'
import { closeTopLayer } from '@/ui/layers'
import { isAppCoreLoaded, loadAppCore } from './loadAppCore'
import { currentParams } from './routeParams'

export type Screens = Partial<Record<RouteName, Component | (() => Promise<Component>)>>

const NOT_FOUND = '*'

export const router = createRouter({ history: createWebHashHistory(), routes: [] })

export function addScreens(screens: Screens): void {
  for (const [name, component] of Object.entries(screens) as [RouteName, Component][]) {
    router.addRoute({ name, path: name === NOT_FOUND ? '/:missing(.*)*' : routePath(name), component })
  }
}

addScreens({
  root: KroRoot,
  // Not loaded on demand, because nothing can be loaded once the connection is lost.
  networkerror: KroNetworkError,
  [NOT_FOUND]: () => import('./Kro404NotFound.vue'),
})

interface PendingRoute {
  name: RouteName
  params: object
}

/** The screen that is being opened, with its parameters. */
let pendingRoute: PendingRoute | undefined
/** The parameters of this session's screens, by their position in the browser's history. */
const paramsByPosition = new Map<number, PendingRoute & { session: number }>()
let pendingNavigation: Promise<unknown> | undefined
/** True while the client itself navigates, false when the user does so with the browser's buttons. */
let isAppNavigation = false
/** Set while the user goes back and the topmost layer decides: `leaves` lets him leave the screen after all. */
let pendingBack: { leaves: boolean } | undefined

export const navigation: Navigation = {
  openRoute(name, params, { replace = false } = {}) {
    isAppNavigation = true
    pendingRoute = { name, params: { ...params } }
    // An unknown screen opens the not-found page.
    const target = { ...(router.hasRoute(name) ? { name } : { path: routePath(name) }), state: { isOpened: true } }
    // The user has already been told if the screen cannot be loaded.
    const open = () => router[replace ? 'replace' : 'push'](target)
    pendingNavigation = (replace && isLoginPagePrevious() ? leaveLoginPage().then(open) : open()).catch(DebugLog.log)
  },
  goBack() {
    if (pendingBack) return void (pendingBack.leaves = true)
    isAppNavigation = true
    // After a link to the terms has opened the client, there is nothing to go back to.
    if (window.history.length > 1) router.back()
    else navigation.restart()
  },
  currentRoute() {
    const name = router.currentRoute.value.name
    return typeof name === 'string' ? (name as RouteName) : undefined
  },
  restart() {
    isAppNavigation = true
    router.replace({ name: 'root' }).catch(DebugLog.log)
  },
}

/** Whether the user has come here from another screen of the client. */
export function canGoBack(): boolean {
  return Boolean(router.options.history.state.back)
}

/** Whether the way back leads to this screen. */
export function isPreviousScreen(name: RouteName): boolean {
  return router.options.history.state.back === routePath(name)
}

/** Whether the way back leads a signed-in user to the login page. */
function isLoginPagePrevious(): boolean {
  return isPreviousScreen('pwdlogin') && Boolean(isAppCoreLoaded.value && AppBus.vm.getUserId())
}

/** Goes back in the browser's history unseen, so that the next screen takes the login page's place, too. */
async function leaveLoginPage(): Promise<void> {
  const gone = new Promise((go) => window.addEventListener('popstate', go, { once: true }))
  router.options.history.go(-1, false)
  await gone
}

/** Resolves when the screen that was opened last is shown, or has failed to load. */
export async function waitForNavigation(): Promise<void> {
  for (let awaited; awaited !== pendingNavigation;) await (awaited = pendingNavigation)
}

/** Going back first closes what lies over the screen, so that no half-filled form is lost. */
router.beforeEach(() => {
  if (isAppNavigation) return true
  const question = (pendingBack = { leaves: false })
  const isClosed = closeTopLayer()
  pendingBack = undefined
  return !isClosed || question.leaves
})

/**
 * The client starts at the start page, which checks the sign-in, or at the login page. Only the terms open directly.
 */
router.beforeEach(async (to, from) => {
  const first = from.matched.length === 0
  const start = LocalStore.get('expire') ? 'root' : 'pwdlogin'
  if (first && !['/licence', '/privacy'].includes(to.path)) return to.name === start || { name: start, replace: true }
  if (to.name !== NOT_FOUND || isAppCoreLoaded.value) return true
  // The other screens are known only once the rest of the client has loaded.
  await loadAppCore()
  return { path: to.fullPath, replace: first }
})

router.afterEach((to, from, failure) => {
  isAppNavigation = false
  // A reload starts the client anew, because only then it checks the sign-in.
  if (to.name === 'root' && from.matched.length > 0 && !failure) return window.location.reload()
  if (isNavigationFailure(failure, NavigationFailureType.cancelled)) return
  if (!failure) {
    // It is opened anew, though perhaps in place of the list that was left here.
    if (pendingRoute) clearScrollPosition()
    leaveScreen()
    closeOpenQuestion()
    blockTaps()
  }
  // If the screen is open already, it gets the new record too.
  if (!isNavigationFailure(failure, NavigationFailureType.aborted)) currentParams.value = paramsOf(to.name)
  pendingRoute = undefined
})

/**
 * Whoever comes back to a screen finds it with the parameters that it was opened with. An address that somebody enters has
 * the position of the screen that he leaves, but none of its parameters.
 */
function paramsOf(name: RouteRecordNameGeneric): object {
  const { position, isOpened } = router.options.history.state
  const [place, session] = [Number(position), currentSession()]
  if (pendingRoute && pendingRoute.name === name) paramsByPosition.set(place, { ...pendingRoute, session })
  const found = paramsByPosition.get(place)
  return isOpened && found && found.name === name && found.session === session ? found.params : {}
}
