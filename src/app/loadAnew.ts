import { AppBus } from '@/store/appBus'
import { RequestError } from '@/store/requests/requestError'
import { showTips } from '@/store/requests/tips'
import { Abandoned, waitFor } from '@/store/requests/waiting'
import { DebugLog } from '@/util/debugLog'
import { LocalStore } from '@/util/localStore'
import { loadClient } from './loadClient'

const PATIENCE = 5000

/**
 * Reloads the client, which then opens the first of the wanted screens that it can. Some browsers never retry a script that
 * failed, and a new release removes the old scripts: only a reload helps then. Returns only if the server does not answer.
 */
export async function loadAnew(...wanted: unknown[]): Promise<void> {
  const isWaiting = waitFor({ ofScreen: true })
  if (!(await serverAnswers())) return
  const client = await loadClient().catch(DebugLog.log)
  await client?.allSent()
  // Meanwhile the line may have gone, and the user to another screen.
  const answers = await serverAnswers()
  if (!isWaiting()) throw new Abandoned()
  if (!answers) return
  LocalStore.set('wantedScreens', wanted.join())
  const stays = wanted[0] === AppBus.vm.currentRoute()
  await client?.saveScreen({ always: stays })
  askForLost()
  window.location.reload()
  await new Promise(() => undefined)
}

/**
 * Safari never asks again for a script that was lost while it was preloaded, not even after a reload, unless something
 * else has asked for it.
 */
function askForLost(): void {
  for (const { href } of document.querySelectorAll<HTMLLinkElement>('link[rel=modulepreload]'))
    fetch(href, { method: 'HEAD' }).catch(() => undefined)
}

/** The same for a missing part of the current screen, which opens again after the reload. */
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

/** Loads the rest of the client for something that the user has just asked for. */
export async function needClient(): ReturnType<typeof loadClient> {
  try {
    // What was begun without a line may fail only now, when it is back.
    return await loadClient().catch(loadClient)
  } catch {
    await loadAnew()
    tellLostScript()
    throw new Abandoned()
  }
}

export function tellLostScript(): void {
  showTips(AppBus.vm, new RequestError('Network Error', 'router:'))
}
