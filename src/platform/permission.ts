import { platform, type Permission } from '.'

/** Returns whether the permission is granted. Asks the user if they haven't granted it yet. */
export async function getPermission(name: Permission): Promise<boolean> {
  return (await platform.permissions.check(name)) || (await platform.permissions.request(name))
}
