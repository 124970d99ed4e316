import { AppBus } from '@/store/appBus'
import { RequestError } from '@/store/requests/requestError'
import { showTips } from '@/store/requests/tips'
import { Abandoned } from '@/store/requests/wanted'
import { DebugLog } from '@/util/debugLog'
import { LocalStore } from '@/util/localStore'
import { loadClient } from './loadClient'

const PATIENCE = 5000

/**
 * Some browsers never ask again for a script that failed, and a new release takes the old ones away: only a
 * client that is loaded anew gets on, at the screen that was wanted. Comes back when the server does not answer.
 */
export async function loadAnew(...wanted: unknown[]): Promise<void> {
  if (!(await serverAnswers())) return
  LocalStore.set('wantedScreens', wanted.join())
  const stays = wanted[0] === AppBus.vm.currentRoute()
  await loadClient().then(({ saveScreen }) => saveScreen({ always: stays }), DebugLog.log)
  window.location.reload()
  await new Promise(() => undefined)
}

/** The same for a part of the screen that the user is on, which he then finds again. */
export async function loadHereAnew(): Promise<void> {
  await loadAnew(AppBus.vm.currentRoute())
  tellLostScript()
}

async function serverAnswers(): Promise<boolean> {
  const waiting = new AbortController()
  const timer = setTimeout(() => waiting.abort(), PATIENCE)
  const page = location.pathname + location.search
  const reply = await fetch(page, { method: 'HEAD', cache: 'no-store', signal: waiting.signal }).catch(() => undefined)
  clearTimeout(timer)
  return Boolean(reply?.ok)
}

/** The rest of the client for what the user has just asked for. */
export async function needClient(): ReturnType<typeof loadClient> {
  try {
    return await loadClient()
  } catch {
    await loadAnew()
    tellLostScript()
    throw new Abandoned()
  }
}

export function tellLostScript(): void {
  showTips(AppBus.vm, new RequestError('Network Error', 'router:'))
}
