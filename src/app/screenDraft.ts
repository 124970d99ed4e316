import type { RouteName } from '@/config/routeNames'
import { platform } from '@/platform'
import { useLoginStore } from '@/store/modules/login'
import { restoreUnconfirmedCreates, getUnconfirmedCreates } from '@/store/requests/createRequests'
import { currentScreen } from '@/store/requests/context'
import type { ParamsOf } from '@/store/screenParams'
import { onBeforeReset, restoreChoices, getChoices, type Choices } from '@/store/session/session'
import { DebugLog } from '@/util/debugLog'
import { DraftStorage } from '@/util/draftStorage'
import { randomString } from '@/util/randomString'
import { isSignInScreen } from './access'
import { canGoBack, navigation, router } from './navigation'
import { currentParams } from './routeParams'
import { restoreDraftParts, readDraftParts, restoreOpenParts } from './useDraft'

/**
 * The user's unsaved input and selections on a screen. A draft survives a restart of the app and the end of the
 * session. It is deleted when the user leaves the screen. Records are loaded again: a record in a draft only serves to
 * show what other users have changed since.
 */
interface ScreenDraft {
  user: string
  /** The ID of the browser window that has saved the draft. */
  window: string | undefined
  time: number
  screen: RouteName
  params: object
  choices: Choices
  parts: Record<string, unknown>
  /** Create requests from this screen that may have succeeded. */
  doubts?: ReturnType<typeof getUnconfirmedCreates>
}

/** One hour. Phones may stop the app while the camera is open. After a longer break, users expect their home screen. */
const DRAFT_LIFETIME_MS = 3_600_000

/** True until the user's first screen after a start or a sign-in has opened. The draft is restored then. */
let isRestorePending = true
let restoredDraft: ScreenDraft | undefined
let hasSavedDraft = false
/**
 * Set by the option `always` of `saveDraft` until the next screen opens. When the page then closes, `saveDraft` runs
 * again without this option, and would otherwise remove the draft.
 */
let mustSave = false

/**
 * Saves a draft when the app is hidden or closed, or when the session ends. Restores it at the next start or sign-in.
 */
export function trackDrafts(): void {
  document.addEventListener('visibilitychange', () => document.hidden && saveDraft())
  window.addEventListener('pagehide', () => void saveDraft())
  onBeforeReset(() => void saveDraft())
  router.afterEach((to, _, failure) => {
    if (failure) return
    const draft = restoredDraft?.screen === to.name ? restoredDraft : undefined
    restoredDraft = undefined
    if (draft) {
      restoreChoices(draft.choices)
      restoreUnconfirmedCreates(draft.doubts ?? [])
      restoreDraftParts(draft.parts)
    }
    // If no user is signed in, keep the draft until its user signs in again.
    if (!draft && hasSavedDraft && currentUser()) void removeDraft()
    hasSavedDraft = draft !== undefined
    mustSave = false
    if (to.name === 'pwdlogin') isRestorePending = true
    if (!isRestorePending || !currentUser() || isSignInScreen(to.name as RouteName)) return
    isRestorePending = false
    restoreDraft().catch(removeDraft)
  })
}

/**
 * Returns the ID by which a browser window recognizes its own draft. If the browser blocks the storage, there is no ID,
 * and none is needed, because other windows cannot read the draft.
 */
function getWindowId(): string | undefined {
  try {
    return sessionStorage.window
  } catch {
    return undefined
  }
}

/** Gives the window a new ID and returns it. Called at each save, because a duplicated tab copies the old one. */
function renewWindowId(): string | undefined {
  try {
    sessionStorage.window = randomString(16)
  } catch {
    return undefined
  }
  return getWindowId()
}

/** Saves the current screen as a draft if it has unsaved input or unconfirmed requests, or if `always` is true. */
export async function saveDraft({ always = false } = {}): Promise<void> {
  const [user, screen] = [currentUser(), navigation.currentRoute()]
  if (!user || !screen || asksForSecret(screen)) return
  const [parts, unconfirmed] = [readDraftParts(), getUnconfirmedCreates()]
  mustSave ||= always
  if (!mustSave && !unconfirmed.length && !Object.keys(parts).length) return hasSavedDraft ? removeDraft() : undefined
  hasSavedDraft = true
  const params = Object.fromEntries(
    Object.entries(currentParams.value).filter(([, value]) => typeof value !== 'object'),
  )
  const origin = { user, window: renewWindowId(), time: Date.now(), screen, params }
  await DraftStorage.set({ ...origin, choices: getChoices(), parts, doubts: unconfirmed } satisfies ScreenDraft)
}

/** Opens the screen of the saved draft on top of the user's first screen, or replaces that screen after a reload. */
async function restoreDraft(): Promise<void> {
  const firstScreen = currentScreen()
  const saved = (await DraftStorage.get()) as ScreenDraft | undefined
  if (!saved) return
  // Drafts of older releases have another format, without `doubts`.
  const isUnusable =
    !Array.isArray(saved.doubts) || saved.user !== currentUser() || Date.now() - saved.time > DRAFT_LIFETIME_MS
  if (isUnusable || !router.hasRoute(saved.screen)) return removeDraft()
  // In a browser, only the window that has saved the draft restores it. On a phone, the app has only one window.
  if (platform.device.platform === 'browser' && saved.window !== getWindowId()) return
  if (firstScreen !== currentScreen()) return
  if (saved.screen === navigation.currentRoute()) {
    // For example a dialog of the home page.
    hasSavedDraft = true
    restoreUnconfirmedCreates(saved.doubts ?? [])
    return restoreOpenParts(saved.parts)
  }
  restoredDraft = saved
  // After a reload, the browser's history still contains the previous screens. Going back must lead there, so the
  // draft's screen replaces the first one.
  navigation.openRoute(saved.screen, saved.params as ParamsOf<RouteName>, { replace: canGoBack() })
}

async function removeDraft(): Promise<void> {
  hasSavedDraft = false
  await DraftStorage.remove().catch(DebugLog.log)
}

/** Returns a key for the account, its plant and its role; undefined if no user is signed in. */
function currentUser(): string | undefined {
  const { getUserToken, getAccountId, getUserTenantID, getUserRoleGroup } = useLoginStore()
  return getUserToken ? [getAccountId, getUserTenantID, getUserRoleGroup?.name].join() : undefined
}

/** Whether the screen asks for a password or an SMS code, or sends the user's password. It is then never saved. */
function asksForSecret(screen: RouteName): boolean {
  const secrets = 'input[type=password], input[autocomplete=one-time-code]'
  return screen === 'zeltenantregister' || document.querySelector(secrets) !== null
}
