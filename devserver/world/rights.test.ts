import { expect, test } from 'vitest'
import { RoleGroups, type RoleGroupName } from '@/config/roles/roleGroups'
import { userRoleGroups } from '@/store/session/userRoleGroups'
import { RIGHTS } from './rights'

test('each role group has an account that is shown all that it offers', () => {
  const groups = Object.values(RoleGroups).filter(({ loginRight }) => loginRight)
  const offered = groups.map(({ name, bottomNavs, homepage_contents }) => [
    name,
    bottomNavs.length,
    homepage_contents.length,
  ])
  const shown = groups.flatMap(({ name }) =>
    userRoleGroups(rightsOf(name)).map((group) => [
      group.name,
      group.bottomNavs.length,
      group.homepage_contents.length,
    ]),
  )
  expect(shown).toEqual(offered)
})

test('the driver who also works on a site is a driver first', () => {
  expect(userRoleGroups(RIGHTS.driverAndCustomer).map(({ name }) => name)).toEqual(['driver', 'customer'])
})

function rightsOf(name: RoleGroupName): readonly string[] {
  if (name === 'boss') return RIGHTS.groupBoss
  return Object.entries(RIGHTS).find(([role]) => role === name)?.[1] ?? []
}
