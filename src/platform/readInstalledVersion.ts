import { LocalStore } from '@/util/localStore'
import { platform } from '.'

/**
 * Returns the version of the installed app; empty in a browser. Also saves it, because `funcDownloadVersion` needs it
 * to choose how to install an update.
 */
export async function readInstalledVersion(): Promise<string> {
  const version = await platform.appInfo.version()
  LocalStore.set('AppVersion', version)
  return version
}
