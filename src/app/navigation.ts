import type { Component } from 'vue'
import {
  createRouter,
  createWebHashHistory,
  isNavigationFailure,
  NavigationFailureType,
  type RouteRecordNameGeneric,
} from 'vue-router'
import { routePath, type RouteName } from '@/config/routeNames'
import type { Navigation } from '@/store/appBus'
import { leaveScreen } from '@/store/requests/wanted'
import { currentSession } from '@/store/session'
import { DebugLog } from '@/util/debugLog'
import { holdTaps } from '@/util/holdTaps'
import { LocalStore } from '@/util/localStore'
import KroNetworkError from './KroNetworkError.vue'
import KroRoot from './KroRoot.vue'
import { closeTopLayer } from './layers'
import { clientLoaded, loadClient } from './loadClient'
import { heldParams } from './routeParams'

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
  // Nothing more can be loaded once the connection is lost.
  networkerror: KroNetworkError,
  [NOT_FOUND]: () => import('./Kro404NotFound.vue'),
})

interface Handed {
  name: RouteName
  params: object
}

/** What the next screen is given. */
let handed: Handed | undefined
/** What the screens of this session were given, by their places in the browser's history. */
const given = new Map<number, Handed & { session: number }>()
let place = 0
let underWay: Promise<unknown> | undefined
/** The client itself is on its way; else it is the user, with the browser's own way back. */
let byClient = false

export const navigation: Navigation = {
  openRoute(name, params, { replace = false } = {}) {
    byClient = true
    handed = { name, params: params ?? {} }
    // A screen that is not there opens the not-found page.
    const target = router.hasRoute(name) ? { name } : { path: routePath(name) }
    // Of a screen that cannot be loaded the user is told already.
    underWay = router[replace ? 'replace' : 'push'](target).catch(DebugLog.log)
  },
  goBack() {
    byClient = true
    // A link to the terms may have opened the client.
    if (window.history.length > 1) router.back()
    else navigation.restart()
  },
  currentRoute() {
    const name = router.currentRoute.value.name
    return typeof name === 'string' ? (name as RouteName) : undefined
  },
  restart() {
    byClient = true
    router.replace({ name: 'root' }).catch(DebugLog.log)
  },
}

/** Whether the client itself has come from another screen. */
export function hasWayBack(): boolean {
  return Boolean(router.options.history.state.back)
}

/** Settles when the screen that was opened last stands, or could not be had. */
export async function arrived(): Promise<void> {
  for (let awaited; awaited !== underWay;) await (awaited = underWay)
}

/** What lies over a screen is closed before the screen is left: half-filled forms would be lost. */
router.beforeEach(() => byClient || !closeTopLayer())

/** A first address leads to the start page, where the sign-in is checked, or to the login page when there is none. */
router.beforeEach(async (to, from) => {
  const first = from.matched.length === 0
  const start = LocalStore.get('expire') ? 'root' : 'pwdlogin'
  if (first && !['/licence', '/privacy'].includes(to.path)) return to.name === start || { name: start, replace: true }
  if (to.name !== NOT_FOUND || clientLoaded.value) return true
  // The other screens come with the rest of the client.
  await loadClient()
  return { path: to.fullPath, replace: first }
})

router.afterEach((to, from, failure) => {
  byClient = false
  // Only a client that begins anew checks the sign-in.
  if (to.name === 'root' && from.matched.length > 0 && !failure) return window.location.reload()
  if (isNavigationFailure(failure, NavigationFailureType.cancelled)) return
  if (!failure) {
    leaveScreen()
    holdTaps()
  }
  // A screen that is open already gets the new record, too.
  if (!isNavigationFailure(failure, NavigationFailureType.aborted)) heldParams.value = paramsOf(to.name)
  handed = undefined
})

/** The browser's own way forward brings the same again; on the way back a screen does without. */
function paramsOf(name: RouteRecordNameGeneric): object {
  const [before, session] = [place, currentSession()]
  place = Number(router.options.history.state.position)
  if (handed) given.set(place, { ...handed, session })
  const found = given.get(place)
  if (!found || found.name !== name || found.session !== session) return {}
  return handed || place > before ? found.params : {}
}
