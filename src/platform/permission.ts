import { platform, type Permission } from '.'

/** Whether the phone permits it; the user is asked if he has not allowed it before. */
export async function getPermission(name: Permission): Promise<boolean> {
  return (await platform.permissions.check(name)) || (await platform.permissions.request(name))
}
