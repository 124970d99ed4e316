import type { RouteName } from '@/config/routeNames'

/** Screens for people who have not signed in. */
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
  'homepagebossplatform',
  'licence',
  'privacy',
  'networkerror',
  'root',
  '*',
]

/** Screens that also serve an account without a plant. */
const account: readonly RouteName[] = [
  'myaccountinfo',
  'myaccountmessage',
  'about',
  'deleteaccount',
  'myapplicationinfo',
  'zeltenantregister',
]

/** Who may open a screen: anybody, a signed-in account, or a user of a plant. */
export function accessOf(route: RouteName): 'open' | 'account' | 'user' {
  if (open.includes(route)) return 'open'
  return account.includes(route) ? 'account' : 'user'
}
