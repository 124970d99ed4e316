import { EditionFlags } from '@/config/editions'
import type { BottomNavButton } from '@/config/roles/bottomNavButtons'
import type { HomeTile } from '@/config/roles/homeTiles'
import { RoleGroups, type RoleGroupName } from '@/config/roles/roleGroups'
import { compareForBottomNav, getCopy } from '@/util/values'

/** A role group of the signed-in user, with the buttons and tiles that the user's rights allow. */
export interface RoleGroup {
  name: RoleGroupName
  title: string
  icon: string
  bottomNavs: BottomNavButton[]
  homepage_contents: HomeTile[]
}

const GROUP_MARKER = '%group-login%'

/** Replaces the marker at the start of a right's name with the login right of the group. */
export function funcConvertRolesGroupRightName(rightName: string, groupName: string | undefined): string {
  const group = groupName && groupName in RoleGroups ? RoleGroups[groupName as RoleGroupName] : undefined
  return group && rightName.startsWith(GROUP_MARKER)
    ? group.loginRight + rightName.slice(GROUP_MARKER.length)
    : rightName
}

/**
 * Returns the role groups that these rights allow, in the order of the rights. In the `zel` editions, all users have
 * only the group `zelTest`.
 */
export function userRoleGroups(rights: readonly string[]): RoleGroup[] {
  return groupNames(rights).map((name) => {
    const { title, icon, bottomNavs, homepage_contents } = RoleGroups[name]
    const isAllowed = (entry: { rightName?: string }) =>
      !entry.rightName || rights.includes(funcConvertRolesGroupRightName(entry.rightName, name))
    return {
      name,
      title,
      icon,
      // Copied, because the navigation bar adds a badge to them.
      bottomNavs: getCopy(bottomNavs.filter(isAllowed)).sort(compareForBottomNav('id')),
      homepage_contents: getCopy(homepage_contents.filter(isAllowed)),
    }
  })
}

function groupNames(rights: readonly string[]): RoleGroupName[] {
  if (EditionFlags.group === 'zel') return ['zelTest']
  const names = Object.keys(RoleGroups) as RoleGroupName[]
  const allowed = rights.map((right) => names.find((name) => right && RoleGroups[name].loginRight === right))
  return [...new Set(allowed.filter((name) => name !== undefined))]
}
