import { EditionFlags } from '@/config/editions'
import { BottomNavButtons } from '@/config/roles/bottomNavButtons'
import { Settings } from '@/config/settings'
import { platform } from '@/platform'
import { AppBus, type AppVm } from '@/store/appBus'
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

/** The role group's navigation; a user without one has the account page alone. */
export const funcCreateBottomsByRoles = step({
  act(root) {
    const buttons = root.getUserRoleGroup()?.bottomNavs ?? [getCopy(BottomNavButtons.myaccountinfo)]
    root.setBottomNavButtons({ value: buttons })
    root.setBottomActiveBtn({ value: buttons[0]?.name ?? '' })
  },
  onFailure: 'end',
})

/** An account without a plant keeps its sign-in under an empty tenant. */
export const funcCreateBottomsByAccount = step({
  act(root) {
    const account = root.getAccountInfo()
    if (account) saveSignIn(account, { tid: '', tname: '' })
    root.setBottomNavButtons({ value: [] })
    root.setBottomActiveBtn({ value: '' })
  },
  onFailure: 'end',
})

/** Opens the role group's first screen, or the password page for a user who signed in by code and has none yet. */
export function funcSelectPageByRole(root: AppVm, flow?: Flow): Promise<void> {
  const hasPassword = root.getUserInfo()?.needResetPsw === false && LocalStore.get('loginagain') !== null
  if (!root.getIsPwd() && !hasPassword) {
    root.openRoute('setpwd', undefined, { replace: true })
    return callNextFunc(root, flow)
  }
  return funcChangePage(root, flow)
}

export function funcChangePage(root = AppBus.vm, flow?: Flow): Promise<void> {
  const buttons = root.getBottomNavButtons()
  const wanted = takeWantedScreens()
  const [chosen = buttons[0]] = wanted.flatMap((name) => buttons.filter(({ click }) => click.params === name))
  if (chosen) {
    root.setBottomActiveBtn({ value: chosen.name })
    root.openRoute(chosen.click.params, undefined, { replace: true })
  }
  return callNextFunc(root, flow)
}

/** The screen that the user asked for, and the one he was on, before the client was reloaded. */
function takeWantedScreens(): string[] {
  const wanted = LocalStore.get('wantedScreens') ?? ''
  LocalStore.remove('wantedScreens')
  return wanted.split(',')
}

export function funcSelectPageByAccount(root: AppVm, flow?: Flow): Promise<void> {
  root.openRoute('myaccountinfo', undefined, { replace: true })
  return callNextFunc(root, flow)
}

/** Polls the unread count wherever no pushed message announces it. */
export function funcSetTimer(root: AppVm, flow?: Flow): Promise<void> {
  window.clearInterval(root.getTimer())
  // On a slow line, requests would pile up and announce one new message several times.
  const poll = singleFlight(async () => {
    if (!(await isPushed())) await funcFetchMsgForBoxBadge(root, undefined, true)
  })
  root.setTimer(window.setInterval(() => void poll().catch(DebugLog.log), BADGE_POLL_MS))
  return callNextFunc(root, flow)
}

/** Android phones hear of each message once the push service knows them; apps can be built without it. */
async function isPushed(): Promise<boolean> {
  const { device, push } = platform
  return device.platform === 'Android' && Boolean(await push.registrationId().catch(() => ''))
}

/** Where no speech service is set up, the device speaks itself. */
export const funcFetchTTSToken = step({
  needsInput: false,
  returnsResult: false,
  onFailure: 'end',
  async act(root) {
    if (Settings.speechAddress && EditionFlags.group !== 'Boss') await root.fetchTTSToken()
  },
})

export const funcGetBaseInfo_PourWay = backgroundLoadStep((root) => root.fetchCodeReferPourWay())
export const funcGetBaseInfo_Params = backgroundLoadStep((root) => root.fetchBaseParams())

/** Loads what the first screen does not wait for, because its readers follow the store. Some editions have no orders. */
function backgroundLoadStep(load: (root: AppVm) => Promise<unknown>) {
  return step({
    needsInput: false,
    returnsResult: false,
    onFailure: 'carryOn',
    act(root) {
      if (EditionFlags.group === 'default') void load(root).catch(() => undefined)
    },
  })
}

export const funcRouterBack = step({
  act(root) {
    root.setBackDisabled(true)
    root.goBack()
  },
  onFailure: 'end',
  returnsResult: false,
})

export function test(root: AppVm, flow?: Flow): Promise<void> {
  return callNextFunc(root, flow)
}

export function funcRequestFullScreen(): void {
  if (BrowserType() === 'Chrome') void document.body.requestFullscreen().catch(DebugLog.log)
}
