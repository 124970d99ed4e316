import { LocalStore } from '@/util/localStore'
import { platform } from '.'

/** Returns the version of the installed app, and saves it for the next update. Empty in a browser. */
export async function installedVersion(): Promise<string> {
  const version = await platform.appInfo.version()
  LocalStore.set('AppVersion', version)
  return version
}
