import { AppBus } from '@/store/appBus'
import { RequestError } from '@/store/requests/requestError'
import { showTips } from '@/store/requests/tips'
import { Abandoned, captureContext } from '@/store/requests/context'
import { DebugLog } from '@/util/debugLog'
import { LocalStore } from '@/util/localStore'
import { loadFullApp } from './loadFullApp'

const REACHABILITY_TIMEOUT_MS = 5000

/**
 * Reloads the page, usually because a chunk has failed to load: some browsers never request a failed script again, and
 * a new release removes the old scripts. Returns only if the server is unreachable, and rejects with `Abandoned` if the
 * user has left the screen in the meantime.
 *
 * After the reload, the app opens the first of the `screens` that has a button in the bottom navigation. If the current
 * screen is the first in `screens`, it is also saved as a draft, which opens it again even without such a button.
 */
export async function reloadApp(...screens: unknown[]): Promise<void> {
  const isOnScreen = captureContext({ ofScreen: true })
  const canReload = async () => {
    const isReachable = await isServerReachable()
    if (!isOnScreen()) throw new Abandoned()
    return isReachable
  }
  if (!(await canReload())) return
  const fullApp = await loadFullApp().catch(DebugLog.log)
  await fullApp?.waitForChanges()
  // Meanwhile, the connection may have been lost, or the user may have left the screen.
  if (!(await canReload())) return
  LocalStore.set('wantedScreens', screens.join())
  const reopensScreen = screens[0] === AppBus.vm.currentRoute()
  await fullApp?.saveDraft({ always: reopensScreen })
  refetchPreloads()
  window.location.reload()
  // Never resolves, so that the caller does not continue before the page closes.
  await new Promise(() => undefined)
}

/**
 * Requests all preloaded scripts again. Otherwise, Safari would not load a script whose preload has failed, not even
 * after a reload.
 */
function refetchPreloads(): void {
  for (const { href } of document.querySelectorAll<HTMLLinkElement>('link[rel=modulepreload]'))
    fetch(href, { method: 'HEAD' }).catch(() => undefined)
}

/**
 * Reloads the page after a chunk of the current screen has failed to load, and then opens the same screen. If the
 * server is unreachable, shows an error instead.
 */
export async function reloadCurrentScreen(): Promise<void> {
  await reloadApp(AppBus.vm.currentRoute())
  notifyChunkLoadError()
}

async function isServerReachable(): Promise<boolean> {
  const controller = new AbortController()
  const timer = setTimeout(() => controller.abort(), REACHABILITY_TIMEOUT_MS)
  const page = location.pathname + location.search
  const reply = await fetch(page, { method: 'HEAD', cache: 'no-store', signal: controller.signal }).catch(
    () => undefined,
  )
  clearTimeout(timer)
  return Boolean(reply?.ok)
}

/** Loads the rest of the app when the user needs it. If that fails, reloads the page or shows an error. */
export async function loadFullAppOrReload(): ReturnType<typeof loadFullApp> {
  try {
    // Loading may have started while offline and fail only now, so try once more.
    return await loadFullApp().catch(loadFullApp)
  } catch {
    await reloadApp()
    notifyChunkLoadError()
    throw new Abandoned()
  }
}

export function notifyChunkLoadError(): void {
  showTips(AppBus.vm, new RequestError('Network Error', 'router:'))
}
