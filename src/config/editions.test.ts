import { expect, test } from 'vitest'
import { useEdition } from '@/testing/edition'
import { admitsEdition, editionFlags, EditionFlags, getTenantPlatformTAG } from './editions'

test.each([
  ['tavTest', ['isTavTest'], 'APP_LOGIN_NEW'],
  ['BossTest', ['isBossTest'], 'BOSSAPP_LOGIN_NEW'],
  // Names are case-sensitive. Unknown editions set no flag.
  ['boss', [], 'APP_LOGIN_NEW'],
  ['toString', [], 'APP_LOGIN_NEW'],
])('edition %s sets the flags %j', (name, flags, loginCode) => {
  const edition = editionFlags(name)
  const set = Object.entries(edition).filter(([, value]) => value === true)
  expect(set.map(([flag]) => flag)).toEqual(flags)
  expect(edition.LOGIN_PLATFORM_CODE).toBe(loginCode)
})

test('a tenant allows an edition only if its list contains the exact login code', () => {
  useEdition('zel')
  const lists = [
    'APP_LOGIN_NEW,APPSTONE_LOGIN_NEW',
    'APP_LOGIN_NEW, APPSTONE_LOGIN_NEW',
    'XAPPSTONE_LOGIN_NEW',
    '',
    null,
  ]
  expect(lists.map(admitsEdition)).toEqual([true, false, false, false, false])
  useEdition('tav')
  expect(admitsEdition('BOSSAPP_LOGIN_NEW')).toBe(false)
})

test('only browsers send the platform code of their edition in token requests', () => {
  useEdition('Boss')
  expect(['browser', 'Android', 'iOS', null].map(getTenantPlatformTAG)).toEqual(['BOSSAPP', 'APP', 'APP', 'APP'])
})

test('useEdition is undone after each test', () => expect(EditionFlags.isTavTest).toBe(true))
