import type { RouteName } from '@/config/routeNames'
import { platform } from '@/platform'
import { useLoginStore } from '@/store/modules/login'
import { giveBackDoubts, heldDoubts } from '@/store/requests/sent'
import { currentScreen } from '@/store/requests/waiting'
import type { ParamsOf } from '@/store/screenParams'
import { beforeReset, giveBackChoices, heldChoices, type Choices } from '@/store/session/session'
import { DebugLog } from '@/util/debugLog'
import { LastingRecord } from '@/util/lastingRecord'
import { randomString } from '@/util/randomString'
import { isBeforeHome } from './access'
import { hasWayBack, navigation, router } from './navigation'
import { heldParams } from './routeParams'
import { handParts, readParts } from './useSavepoint'

/**
 * What a user has begun on a screen: his own words and choices. Records load again; where one is kept, it only tells him
 * what a colleague has changed since. It outlives the client and the sign-in, and ends when he leaves the screen.
 */
interface Savepoint {
  user: string
  /** The mark that its browser window bears, too. */
  window: string | undefined
  time: number
  screen: RouteName
  params: object
  choices: Choices
  parts: Record<string, unknown>
  /** What was sent from the screen without an answer. */
  doubts?: ReturnType<typeof heldDoubts>
}

/** An hour: phones end a client behind a call or their camera, but after lunch its user wants his home. */
const LASTS = 3_600_000

/** True until the first screen after a start or a sign-in has opened. */
let isDue = true
let returning: Savepoint | undefined
let isKept = false
let isWanted = false

/** From now on, the next client can continue where this one ends. */
export function followScreens(): void {
  document.addEventListener('visibilitychange', () => document.hidden && saveScreen())
  window.addEventListener('pagehide', () => void saveScreen())
  beforeReset(() => void saveScreen())
  router.afterEach((to, _, failure) => {
    if (failure) return
    const back = returning?.screen === to.name ? returning : undefined
    returning = undefined
    if (back) {
      giveBackChoices(back.choices)
      giveBackDoubts(back.doubts ?? [])
    }
    handParts(back?.parts ?? {})
    // Where nobody is signed in any more, the form waits for its user.
    if (!back && isKept && currentUser()) void forget()
    isKept = back !== undefined
    isWanted = false
    if (to.name === 'pwdlogin') isDue = true
    if (!isDue || !currentUser() || isBeforeHome(to.name as RouteName)) return
    isDue = false
    goOn().catch(forget)
  })
}

/**
 * By its mark a window knows what it has saved itself. Each time it gets a new one, because a duplicated tab begins with
 * that of the first tab.
 */
function markOfWindow(fresh?: string): string | undefined {
  try {
    if (fresh) sessionStorage.window = fresh
    return sessionStorage.window
  } catch {
    // Without a storage, no other window can read what is saved.
    return undefined
  }
}

/**
 * Saves the screen for the next client or sign-in, if something is filled in or in doubt, or with `always`. Resolves when
 * that is done.
 */
export async function saveScreen({ always = false } = {}): Promise<void> {
  const [user, screen] = [currentUser(), navigation.currentRoute()]
  if (!user || !screen || needsSecret(screen)) return
  const [parts, doubts] = [readParts(), heldDoubts()]
  isWanted ||= always
  if (!isWanted && !doubts.length && !Object.keys(parts).length) return isKept ? forget() : undefined
  isKept = true
  const params = Object.fromEntries(Object.entries(heldParams.value).filter(([, value]) => typeof value !== 'object'))
  const place = { user, window: markOfWindow(randomString(16)), time: Date.now(), screen, params }
  await LastingRecord.set({ ...place, choices: heldChoices(), parts, doubts } satisfies Savepoint)
}

/** Opens the saved screen again, in place of the user's first one. */
async function goOn(): Promise<void> {
  const here = currentScreen()
  const saved = (await LastingRecord.get()) as Savepoint | undefined
  if (!saved) return
  // Older releases have saved something else.
  const isOver = !Array.isArray(saved.doubts) || saved.user !== currentUser() || Date.now() - saved.time > LASTS
  if (isOver || !router.hasRoute(saved.screen) || saved.screen === navigation.currentRoute()) return forget()
  // In a browser, only the window that saved the screen goes on with it; an app has just one window.
  if (platform.device.platform === 'browser' && saved.window !== markOfWindow()) return
  if (here !== currentScreen()) return
  returning = saved
  // After a reload the browser still knows the way back from this screen.
  navigation.openRoute(saved.screen, saved.params as ParamsOf<RouteName>, { replace: hasWayBack() })
}

async function forget(): Promise<void> {
  isKept = false
  await LastingRecord.remove().catch(DebugLog.log)
}

/** The account under its plant and role; undefined while nobody is signed in. */
function currentUser(): string | undefined {
  const { getUserToken, getAccountId, getUserTenantID, getUserRoleGroup } = useLoginStore()
  return getUserToken ? [getAccountId, getUserTenantID, getUserRoleGroup?.name].join() : undefined
}

/** A screen that asks for a password or a code by SMS is never saved, nor one that sends the password of the sign-in. */
function needsSecret(screen: RouteName): boolean {
  const secrets = 'input[type=password], input[autocomplete=one-time-code]'
  return screen === 'zeltenantregister' || document.querySelector(secrets) !== null
}
