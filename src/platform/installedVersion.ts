import { LocalStore } from '@/util/localStore'
import { platform } from '.'

/** The version of the installed app, which is also kept for the next update; empty in a browser. */
export async function installedVersion(): Promise<string> {
  const version = await platform.appInfo.version()
  LocalStore.set('AppVersion', version)
  return version
}
