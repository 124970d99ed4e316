import type { RouteName } from '@/config/routeNames'
import { platform } from '@/platform'
import { useLoginStore } from '@/store/modules/login'
import { restoreUnconfirmedCreates, getUnconfirmedCreates } from '@/store/requests/outcome'
import { currentScreen } from '@/store/requests/context'
import type { ParamsOf } from '@/store/screenParams'
import { onBeforeReset, restoreChoices, getChoices, type Choices } from '@/store/session/session'
import { DebugLog } from '@/util/debugLog'
import { DraftStorage } from '@/util/draftStorage'
import { randomString } from '@/util/randomString'
import { isSignInScreen } from './access'
import { canGoBack, navigation, router } from './navigation'
import { currentParams } from './routeParams'
import { restoreDraftParts, readDraftParts } from './useDraft'

/**
 * What a user has begun on a screen: his own words and choices. Records load again; where one is kept, it only tells him
 * what a colleague has changed since. It outlives the client and the sign-in, and ends when he leaves the screen.
 */
interface ScreenDraft {
  user: string
  /** The mark that its browser window bears, too. */
  window: string | undefined
  time: number
  screen: RouteName
  params: object
  choices: Choices
  parts: Record<string, unknown>
  /** What was sent from the screen without an answer. */
  doubts?: ReturnType<typeof getUnconfirmedCreates>
}

/** An hour: phones end a client behind a call or their camera, but after lunch its user wants his home. */
const DRAFT_LIFETIME_MS = 3_600_000

/** True until the first screen after a start or a sign-in has opened. */
let isRestorePending = true
let restoredDraft: ScreenDraft | undefined
let hasSavedDraft = false
let mustSave = false

/** From now on, the next client can continue where this one ends. */
export function trackDrafts(): void {
  document.addEventListener('visibilitychange', () => document.hidden && saveDraft())
  window.addEventListener('pagehide', () => void saveDraft())
  onBeforeReset(() => void saveDraft())
  router.afterEach((to, _, failure) => {
    if (failure) return
    const back = restoredDraft?.screen === to.name ? restoredDraft : undefined
    restoredDraft = undefined
    if (back) {
      restoreChoices(back.choices)
      restoreUnconfirmedCreates(back.doubts ?? [])
    }
    restoreDraftParts(back?.parts ?? {})
    // Where nobody is signed in any more, the form waits for its user.
    if (!back && hasSavedDraft && currentUser()) void removeDraft()
    hasSavedDraft = back !== undefined
    mustSave = false
    if (to.name === 'pwdlogin') isRestorePending = true
    if (!isRestorePending || !currentUser() || isSignInScreen(to.name as RouteName)) return
    isRestorePending = false
    restoreDraft().catch(removeDraft)
  })
}

/**
 * By its mark a window knows what it has saved itself. Each time it gets a new one, because a duplicated tab begins with
 * that of the first tab.
 */
function getWindowId(fresh?: string): string | undefined {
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
export async function saveDraft({ always = false } = {}): Promise<void> {
  const [user, screen] = [currentUser(), navigation.currentRoute()]
  if (!user || !screen || asksForSecret(screen)) return
  const [parts, doubts] = [readDraftParts(), getUnconfirmedCreates()]
  mustSave ||= always
  if (!mustSave && !doubts.length && !Object.keys(parts).length) return hasSavedDraft ? removeDraft() : undefined
  hasSavedDraft = true
  const params = Object.fromEntries(
    Object.entries(currentParams.value).filter(([, value]) => typeof value !== 'object'),
  )
  const place = { user, window: getWindowId(randomString(16)), time: Date.now(), screen, params }
  await DraftStorage.set({ ...place, choices: getChoices(), parts, doubts } satisfies ScreenDraft)
}

/** Opens the saved screen again, in place of the user's first one. */
async function restoreDraft(): Promise<void> {
  const here = currentScreen()
  const saved = (await DraftStorage.get()) as ScreenDraft | undefined
  if (!saved) return
  // Older releases have saved something else.
  const isOver =
    !Array.isArray(saved.doubts) || saved.user !== currentUser() || Date.now() - saved.time > DRAFT_LIFETIME_MS
  if (isOver || !router.hasRoute(saved.screen) || saved.screen === navigation.currentRoute()) return removeDraft()
  // In a browser, only the window that saved the screen goes on with it; an app has just one window.
  if (platform.device.platform === 'browser' && saved.window !== getWindowId()) return
  if (here !== currentScreen()) return
  restoredDraft = saved
  // After a reload the browser still knows the way back from this screen.
  navigation.openRoute(saved.screen, saved.params as ParamsOf<RouteName>, { replace: canGoBack() })
}

async function removeDraft(): Promise<void> {
  hasSavedDraft = false
  await DraftStorage.remove().catch(DebugLog.log)
}

/** The account under its plant and role; undefined while nobody is signed in. */
function currentUser(): string | undefined {
  const { getUserToken, getAccountId, getUserTenantID, getUserRoleGroup } = useLoginStore()
  return getUserToken ? [getAccountId, getUserTenantID, getUserRoleGroup?.name].join() : undefined
}

/** A screen that asks for a password or a code by SMS is never saved, nor one that sends the password of the sign-in. */
function asksForSecret(screen: RouteName): boolean {
  const secrets = 'input[type=password], input[autocomplete=one-time-code]'
  return screen === 'zeltenantregister' || document.querySelector(secrets) !== null
}
