import { EditionFlags } from '@/config/editions'
import { BottomNavButtons } from '@/config/roles/bottomNavButtons'
import { Settings } from '@/config/settings'
import { platform } from '@/platform'
import { AppBus, type AppVm } from '@/store/appBus'
import { isConnectionPoor } from '@/store/requests/connectionStatus'
import { saveSignIn } from '@/store/session/savedSignIn'
import { BrowserType } from '@/util/browser'
import { DebugLog } from '@/util/debugLog'
import { LocalStore } from '@/util/localStore'
import { getCopy, singleFlight } from '@/util/values'
import { callNextFunc } from '../engine'
import type { Flow } from '../types'
import { funcFetchMsgForBoxBadge } from './msgbox'
import { step } from '../parts/step'

const BADGE_POLL_MS = 10_000

/** Shows the navigation of the user's role group. Users without a role group get only the account page. */
export const funcCreateBottomsByRoles = step({
  run(root) {
    const buttons = root.getUserRoleGroup()?.bottomNavs ?? [getCopy(BottomNavButtons.myaccountinfo)]
    root.setBottomNavButtons({ value: buttons })
    root.setBottomActiveBtn({ value: buttons[0]?.name ?? '' })
  },
  onFailure: 'end',
})

/** Clears the navigation, and saves the session with an empty tenant because the account has no plant. */
export const funcCreateBottomsByAccount = step({
  run(root) {
    const account = root.getAccountInfo()
    if (account) saveSignIn(account, { tid: '', tname: '' })
    root.setBottomNavButtons({ value: [] })
    root.setBottomActiveBtn({ value: '' })
  },
  onFailure: 'end',
})

/**
 * Opens the first screen of the role group. If the user signed in with a code, and has not yet set a password on this
 * device or must reset it, opens the password page instead.
 */
export function funcSelectPageByRole(root: AppVm, flow?: Flow): Promise<void> {
  const hasSetPassword = root.getUserInfo()?.needResetPsw === false && LocalStore.get('loginagain') !== null
  if (!root.getIsPwd() && !hasSetPassword) {
    root.openRoute('setpwd', undefined, { replace: true })
    return callNextFunc(root, flow)
  }
  return funcChangePage(root, flow)
}

/** Opens the first screen of the navigation, or the one that was requested before a reload. */
export function funcChangePage(root = AppBus.vm, flow?: Flow): Promise<void> {
  const buttons = root.getBottomNavButtons()
  const screens = takeScreensToOpen()
  const [button = buttons[0]] = screens.flatMap((name) => buttons.filter(({ click }) => click.params === name))
  if (button) {
    root.setBottomActiveBtn({ value: button.name })
    root.openRoute(button.click.params, undefined, { replace: true })
  }
  return callNextFunc(root, flow)
}

/** Returns the names of the screens to open after a reload: the requested screen, then the one that was open. */
function takeScreensToOpen(): string[] {
  const screens = LocalStore.get('wantedScreens') ?? ''
  LocalStore.remove('wantedScreens')
  return screens.split(',')
}

export function funcSelectPageByAccount(root: AppVm, flow?: Flow): Promise<void> {
  root.openRoute('myaccountinfo', undefined, { replace: true })
  return callNextFunc(root, flow)
}

/** Polls the unread count, except on Android phones that get push messages. */
export function funcSetTimer(root: AppVm, flow?: Flow): Promise<void> {
  window.clearInterval(root.getTimer())
  // On a slow connection, overlapping requests would announce the same message repeatedly.
  const poll = singleFlight(async () => {
    // Any response removes the notice about the poor connection. Not every user's app polls the unread count.
    if (isConnectionPoor.value) await root.readAuthInfo()
    if (!(await isAndroidWithPush())) await funcFetchMsgForBoxBadge(root, undefined, true)
  })
  root.setTimer(window.setInterval(() => void poll().catch(DebugLog.log), BADGE_POLL_MS))
  return callNextFunc(root, flow)
}

/** Returns whether this is an Android phone that is registered with the push service. Some builds don't contain it. */
async function isAndroidWithPush(): Promise<boolean> {
  const { device, push } = platform
  return device.platform === 'Android' && Boolean(await push.registrationId().catch(() => ''))
}

/** Loads the token of the speech service. Without such a service, the device uses its own voice. */
export const funcFetchTTSToken = step({
  needsInput: false,
  returnsResult: false,
  onFailure: 'end',
  async run(root) {
    if (Settings.speechAddress && EditionFlags.group !== 'Boss') await root.fetchTTSToken()
  },
})

export const funcGetBaseInfo_PourWay = backgroundLoadStep((root) => root.fetchCodeReferPourWay())
export const funcGetBaseInfo_Params = backgroundLoadStep((root) => root.fetchBaseParams())

/**
 * Loads data for orders. The first screen doesn't wait for it, but updates when it arrives. Some editions have no
 * orders.
 */
function backgroundLoadStep(load: (root: AppVm) => Promise<unknown>) {
  return step({
    needsInput: false,
    returnsResult: false,
    onFailure: 'continue',
    run(root) {
      if (EditionFlags.group === 'default') void load(root).catch(() => undefined)
    },
  })
}

export const funcRouterBack = step({
  run(root) {
    // Otherwise, a tap on the back arrow could go back a second time.
    root.setBackDisabled(true)
    root.goBack()
  },
  onFailure: 'end',
  isDisplayStep: true,
  returnsResult: false,
})

/** Does nothing but run the next step. */
export function test(root: AppVm, flow?: Flow): Promise<void> {
  return callNextFunc(root, flow)
}

export function funcRequestFullScreen(): void {
  if (BrowserType() === 'Chrome') void document.body.requestFullscreen().catch(DebugLog.log)
}
