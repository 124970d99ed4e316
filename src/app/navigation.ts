import { createRouter, createWebHashHistory, isNavigationFailure, NavigationFailureType } from 'vue-router'
import { routePath, type RouteName } from '@/config/routeNames'
import type { Navigation } from '@/store/appBus'
import { useLoginStore } from '@/store/modules/login'
import { leaveScreen } from '@/store/wanted'
import { DebugLog } from '@/util/debugLog'
import { accessOf } from './access'
import { heldParams } from './routeParams'
import { NOT_FOUND, routes } from './routes'

export { routeParams } from './routeParams'

export const router = createRouter({ history: createWebHashHistory(), routes })

/** What the next screen is given. */
let handed: { name: RouteName; params: object } | undefined

export const navigation: Navigation = {
  openRoute(name, params, { replace = false } = {}) {
    handed = { name, params: params ?? {} }
    // A screen that is not there opens the not-found page.
    const target = router.hasRoute(name) ? { name } : { path: routePath(name) }
    // Of a screen that cannot be loaded the user is told already.
    router[replace ? 'replace' : 'push'](target).catch(DebugLog.log)
  },
  goBack() {
    router.back()
  },
  currentRoute() {
    const name = router.currentRoute.value.name
    return typeof name === 'string' ? (name as RouteName) : undefined
  },
  restart() {
    router.replace({ name: 'root' }).catch(DebugLog.log)
  },
}

/** A first address and a screen without its user lead to the start page, where the sign-in is checked. */
router.beforeEach((to, from) => {
  const name = (to.name ?? NOT_FOUND) as RouteName
  const first = from.matched.length === 0
  if (first) return name === 'licence' || name === 'privacy' || name === 'root' || { name: 'root', replace: true }
  const login = useLoginStore()
  const access = accessOf(name)
  if (access === 'open' || (login.getUserToken && (access === 'account' || login.getUserId))) return true
  return { name: 'root', replace: true }
})

router.afterEach((to, from, failure) => {
  // Only a client that begins anew checks the sign-in.
  if (to.name === 'root' && from.matched.length > 0 && !failure) return window.location.reload()
  if (isNavigationFailure(failure, NavigationFailureType.cancelled)) return
  if (!failure) leaveScreen()
  // A screen that is open already gets the new record, too.
  if (!isNavigationFailure(failure, NavigationFailureType.aborted)) {
    heldParams.value = handed && handed.name === to.name ? handed.params : {}
  }
  handed = undefined
})
