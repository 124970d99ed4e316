import { expect, test } from 'vitest'
import { RoleGroups, type RoleGroupName } from '@/config/roles/roleGroups'
import { userRoleGroups } from '@/store/session/userRoleGroups'
import { RIGHTS } from './rights'

test('each role group has a demo account that sees all its tabs and tiles', () => {
  const groups = Object.values(RoleGroups).filter(({ loginRight }) => loginRight)
  const expected = groups.map(({ name, bottomNavs, homepage_contents }) => [
    name,
    bottomNavs.length,
    homepage_contents.length,
  ])
  const visible = groups.flatMap(({ name }) =>
    userRoleGroups(rightsOf(name)).map((group) => [
      group.name,
      group.bottomNavs.length,
      group.homepage_contents.length,
    ]),
  )
  expect(visible).toEqual(expected)
})

test('the demo account that is both driver and customer opens as a driver', () => {
  expect(userRoleGroups(RIGHTS.driverAndCustomer).map(({ name }) => name)).toEqual(['driver', 'customer'])
})

function rightsOf(name: RoleGroupName): readonly string[] {
  if (name === 'boss') return RIGHTS.groupBoss
  return Object.entries(RIGHTS).find(([role]) => role === name)?.[1] ?? []
}
