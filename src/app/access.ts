import type { NavigationGuardReturn, RouteLocationNormalized } from 'vue-router'
import { EditionFlags } from '@/config/editions'
import type { RouteName } from '@/config/routeNames'
import { useLoginStore } from '@/store/modules/login'

/** Screens that open whether or not a user is signed in. */
const publicScreens: readonly RouteName[] = [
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

/** Screens that the boss editions show to visitors, with sample data. */
const visitorScreens: readonly RouteName[] = [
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

/** Screens that are also available to accounts without a plant. */
const accountScreens: readonly RouteName[] = [
  ...visitorScreens,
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

function isPublic(name: RouteName): boolean {
  return publicScreens.includes(name) || (EditionFlags.group === 'Boss' && visitorScreens.includes(name))
}

/** Whether this screen can open before the user's first screen, for example during the sign-in or the registration. */
export function isSignInScreen(name: RouteName): boolean {
  return publicScreens.includes(name) || name === 'setpwd'
}

/**
 * Opens public screens to everyone, `accountScreens` to all signed-in accounts, and any screen to accounts with a
 * plant. Otherwise, redirects to the start page, which checks the sign-in. The user's role and rights only decide which
 * buttons and tiles of `src/config/roles/` they see. A screen can check the right to its tile with `canUseTile`.
 */
export function checkRouteAccess(to: RouteLocationNormalized): NavigationGuardReturn {
  const name = to.name as RouteName
  const { getUserToken, getUserId } = useLoginStore()
  if (isPublic(name) || (getUserToken && (accountScreens.includes(name) || getUserId))) return true
  return { name: 'root', replace: true }
}
