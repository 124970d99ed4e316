import type { NavigationGuardReturn, RouteLocationNormalized } from 'vue-router'
import { EditionFlags } from '@/config/editions'
import type { RouteName } from '@/config/routeNames'
import { useLoginStore } from '@/store/modules/login'

/** Screens that need no sign-in. */
const open: readonly RouteName[] = [
  'pwdlogin',
  'messageverification',
  'zelregisterinfo',
  'changetenantforlogin',
  'rolechoose',
  'provincechoose',
  'rmcmanufacturerschoose',
  'rmcmanufacturersinfo',
  'rentalinfo',
  'customerinfo',
  'materialinfo',
  'licence',
  'privacy',
  'networkerror',
  'root',
  '*',
]

/** Screens that the boss editions show to visitors, with sample figures. */
const forVisitors: readonly RouteName[] = [
  'homepagebossplatform',
  'salesanalysis',
  'productanalysis',
  'qualityanalysis',
  'purchaseanalysis',
  'riskanalysis',
  'profitanalysis',
  'marketanalysis',
  'humanresourcesanalysis',
]

/** Screens that also serve an account without a plant. */
const account: readonly RouteName[] = [
  ...forVisitors,
  'costanalysis',
  'homepageboss',
  'myaccountinfo',
  'myaccountmessage',
  'about',
  'mapmylocation',
  'deleteaccount',
  'myapplicationinfo',
  'zeltenantregister',
]

function isOpen(name: RouteName): boolean {
  return open.includes(name) || (EditionFlags.group === 'Boss' && forVisitors.includes(name))
}

/** Whether a user passes this screen on the way to his first one. */
export function isSignInScreen(name: RouteName): boolean {
  return open.includes(name) || name === 'setpwd'
}

/**
 * Sends users without a sign-in to the start page, where it is checked. Whoever is signed in may open any screen: what
 * he is offered by his role and his rights are the tiles and buttons in `src/config/roles/`, and `canUseTile` has a screen
 * ask for the right to its tile.
 */
export function checkRouteAccess(to: RouteLocationNormalized): NavigationGuardReturn {
  const name = to.name as RouteName
  const { getUserToken, getUserId } = useLoginStore()
  if (isOpen(name) || (getUserToken && (account.includes(name) || getUserId))) return true
  return { name: 'root', replace: true }
}
