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
import { forgetLastTap } from '@/ui/accidentalTaps'
import { closeOpenQuestion } from '@/ui/alert'
import { DebugLog } from '@/util/debugLog'
import { clearScrollPosition } from '@/util/scrollPosition'
import { LocalStore } from '@/util/localStore'
import KroNetworkError from './KroNetworkError.vue'
import KroRoot from './KroRoot.vue'
import { closeTopLayer } from '@/ui/layers'
import { exchangeInput } from './keptInput'
import { isFullAppLoaded, loadFullApp } from './loadFullApp'
import { currentParams } from './routeParams'
import { askBeforeDiscard } from './useDraft'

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

interface RouteWithParams {
  name: RouteName
  params: object
}

/** The screen that is being opened, with its parameters. */
let pendingRoute: RouteWithParams | undefined
/** The opened screens with their parameters and session, by their position in the browser's history. */
const paramsByPosition = new Map<number, RouteWithParams & { session: number }>()
let pendingNavigation: Promise<unknown> | undefined
/** Position of the open screen in the browser's history. */
let openPosition = 0
/** True while the app itself navigates, false when the user navigates with the browser's buttons. */
let isAppNavigation = false
/**
 * Set while the browser's back button closes the topmost layer, such as a dialog. If closing it calls `goBack`, the
 * user leaves the screen, too.
 */
let pendingBack: { leavesScreen: boolean } | undefined

export const navigation: Navigation = {
  openRoute(name, params, { replace = false } = {}) {
    isAppNavigation = true
    pendingRoute = { name, params: { ...params } }
    // An unknown screen opens the not-found page.
    const target = { ...(router.hasRoute(name) ? { name } : { path: routePath(name) }), state: { isOpened: true } }
    const open = () => router[replace ? 'replace' : 'push'](target)
    // If the screen cannot be loaded, `trackScreenLoading` reloads the page or shows an error.
    pendingNavigation = (replace && isLoginPagePrevious() ? leaveLoginPage().then(open) : open()).catch(DebugLog.log)
  },
  goBack() {
    if (pendingBack) return void (pendingBack.leavesScreen = true)
    isAppNavigation = true
    // If a link to the terms has opened the app, there is no previous screen.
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

/** Whether the browser's history has a previous screen of the app. */
export function canGoBack(): boolean {
  return Boolean(router.options.history.state.back)
}

/** Whether the user has come back to this screen. */
export function canGoForward(): boolean {
  return Boolean(router.options.history.state.forward)
}

/** Whether going back leads to this screen. */
export function isPreviousScreen(name: RouteName): boolean {
  return router.options.history.state.back === routePath(name)
}

/** Whether going back would lead a signed-in user to the login page. */
function isLoginPagePrevious(): boolean {
  return isPreviousScreen('pwdlogin') && Boolean(isFullAppLoaded.value && AppBus.vm.getUserId())
}

/** Goes back in the browser's history to the login page without showing it, so that the next screen replaces it. */
async function leaveLoginPage(): Promise<void> {
  const popped = new Promise((resolve) => window.addEventListener('popstate', resolve, { once: true }))
  router.options.history.go(-1, false)
  await popped
}

/** Resolves when the screen that was opened last is shown or has failed to load. */
export async function waitForNavigation(): Promise<void> {
  for (let awaited; awaited !== pendingNavigation;) await (awaited = pendingNavigation)
}

/** The browser's back button first closes the topmost layer, or asks before it discards input. */
router.beforeEach(() => {
  if (isAppNavigation) return true
  forgetLastTap()
  const currentBack = (pendingBack = { leavesScreen: false })
  const isClosed = closeTopLayer()
  pendingBack = undefined
  if (isClosed) return currentBack.leavesScreen
  // `exchangeInput` keeps the input if the user goes forward.
  const isBack = getHistoryPosition() < openPosition
  return !isBack || !askBeforeDiscard(navigation.goBack)
})

/**
 * The app always opens at the start page, which continues the saved session, or at the login page. Only the terms of
 * use and the privacy policy can be opened directly by their URL.
 */
router.beforeEach(async (to, from) => {
  const isFirst = from.matched.length === 0
  const start = LocalStore.get('expire') ? 'root' : 'pwdlogin'
  if (isFirst && !['/licence', '/privacy'].includes(to.path)) return to.name === start || { name: start, replace: true }
  if (to.name !== NOT_FOUND || isFullAppLoaded.value) return true
  // The other routes are added when the rest of the app has loaded.
  await loadFullApp()
  return { path: to.fullPath, replace: isFirst }
})

router.afterEach((to, from, failure) => {
  isAppNavigation = false
  // The start page reloads the app, because the sign-in is only checked during startup.
  if (to.name === 'root' && from.matched.length > 0 && !failure) return window.location.reload()
  if (isNavigationFailure(failure, NavigationFailureType.cancelled)) return
  if (!failure) {
    const position = getHistoryPosition()
    exchangeInput({ name: from.name, position: openPosition }, { name: to.name, position })
    openPosition = position
    // A replaced entry of the history may still contain the scroll position of the previous screen.
    if (pendingRoute) clearScrollPosition()
    leaveScreen()
    closeOpenQuestion()
  }
  // If the screen is already open, it also gets the new parameters.
  if (!isNavigationFailure(failure, NavigationFailureType.aborted)) currentParams.value = paramsOf(to.name)
  pendingRoute = undefined
})

/** Returns the position of the current entry in the browser's history. */
function getHistoryPosition(): number {
  return Number(router.options.history.state.position)
}

/**
 * Returns the parameters with which the screen was opened, also when the user comes back to it. After the user has
 * entered a URL, the history still has the position of the previous screen, but its parameters do not apply.
 */
function paramsOf(name: RouteRecordNameGeneric): object {
  const { isOpened } = router.options.history.state
  const [key, session] = [getHistoryPosition(), currentSession()]
  if (pendingRoute && pendingRoute.name === name) paramsByPosition.set(key, { ...pendingRoute, session })
  const saved = paramsByPosition.get(key)
  return isOpened && saved && saved.name === name && saved.session === session ? saved.params : {}
}
