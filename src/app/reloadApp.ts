import { AppBus } from '@/store/appBus'
import { RequestError } from '@/store/requests/requestError'
import { showTips } from '@/store/requests/tips'
import { Abandoned, captureContext } from '@/store/requests/context'
import { DebugLog } from '@/util/debugLog'
import { LocalStore } from '@/util/localStore'
import { loadAppCore } from './loadAppCore'

const REACHABILITY_TIMEOUT_MS = 5000

/**
 * Reloads the client, which then opens the first of the wanted screens that it can. Some browsers never retry a script that
 * failed, and a new release removes the old scripts: only a reload helps then. Returns only if the server does not answer.
 */
export async function reloadApp(...wanted: unknown[]): Promise<void> {
  const isWaiting = captureContext({ ofScreen: true })
  if (!(await isServerReachable())) return
  const client = await loadAppCore().catch(DebugLog.log)
  await client?.waitForChanges()
  // Meanwhile the line may have gone, and the user to another screen.
  const answers = await isServerReachable()
  if (!isWaiting()) throw new Abandoned()
  if (!answers) return
  LocalStore.set('wantedScreens', wanted.join())
  const stays = wanted[0] === AppBus.vm.currentRoute()
  await client?.saveDraft({ always: stays })
  refetchPreloads()
  window.location.reload()
  await new Promise(() => undefined)
}

/**
 * Safari never asks again for a script that was lost while it was preloaded, not even after a reload, unless something
 * else has asked for it.
 */
function refetchPreloads(): void {
  for (const { href } of document.querySelectorAll<HTMLLinkElement>('link[rel=modulepreload]'))
    fetch(href, { method: 'HEAD' }).catch(() => undefined)
}

/** The same for a missing part of the current screen, which opens again after the reload. */
export async function reloadCurrentScreen(): Promise<void> {
  await reloadApp(AppBus.vm.currentRoute())
  notifyChunkLoadError()
}

async function isServerReachable(): Promise<boolean> {
  const waiting = new AbortController()
  const timer = setTimeout(() => waiting.abort(), REACHABILITY_TIMEOUT_MS)
  const page = location.pathname + location.search
  const reply = await fetch(page, { method: 'HEAD', cache: 'no-store', signal: waiting.signal }).catch(() => undefined)
  clearTimeout(timer)
  return Boolean(reply?.ok)
}

/** Loads the rest of the client for something that the user has just asked for. */
export async function requireAppCore(): ReturnType<typeof loadAppCore> {
  try {
    // What was begun without a line may fail only now, when it is back.
    return await loadAppCore().catch(loadAppCore)
  } catch {
    await reloadApp()
    notifyChunkLoadError()
    throw new Abandoned()
  }
}

export function notifyChunkLoadError(): void {
  showTips(AppBus.vm, new RequestError('Network Error', 'router:'))
}
