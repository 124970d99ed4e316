import { expect, it } from 'vitest'
import type { RouteLocationNormalized } from 'vue-router'
import type { EditionName } from '@/config/editions'
import type { RouteName } from '@/config/routeNames'
import { useLoginStore } from '@/store/modules/login'
import { useEdition } from '@/testing/edition'
import { useTestStore } from '@/testing/testStore'
import { checkRouteAccess } from './access'

useTestStore()

it.each<[RouteName, EditionName, visitor: boolean, account: boolean]>([
  ['pwdlogin', 'tav', true, true],
  ['homepagebossplatform', 'Boss', true, true],
  ['homepagebossplatform', 'BossTest', true, true],
  ['homepagebossplatform', 'tav', false, true],
  ['homepageboss', 'Boss', false, true],
  ['salesanalysis', 'Boss', true, true],
  ['salesanalysis', 'tav', false, true],
  ['costanalysis', 'Boss', false, true],
  ['homepagecustomer', 'tav', false, false],
])(
  '%s in the edition %s is open to visitors: %s, and to accounts without a plant: %s',
  (name, edition, ...expected) => {
    useEdition(edition)
    const opens = () => checkRouteAccess({ name } as RouteLocationNormalized) === true
    const asVisitor = opens()
    useLoginStore().setLoginSuccess({ value: { token: 'token', expire: '', accountOID: '' } })
    expect([asVisitor, opens()]).toEqual(expected)
  },
)
