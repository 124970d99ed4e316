import type { RouteName } from '@/config/routeNames'
import { platform } from '@/platform'
import { useLoginStore } from '@/store/modules/login'
import type { ParamsOf } from '@/store/screenParams'
import { isActing } from '@/store/requests/underWay'
import { giveBackRecords, heldRecords } from '@/store/session'
import { tell } from '@/store/tell'
import { showAlert } from '@/util/alert'
import { DebugLog } from '@/util/debugLog'
import { LastingText } from '@/util/lastingText'
import { randomString } from '@/util/randomString'
import { hasWayBack, navigation, router } from './navigation'
import { heldParams } from './routeParams'
import { handParts, OUT, readParts } from './useSavepoint'

/** A half-filled screen that the next client opens again. It belongs to one user and ends when he leaves the screen. */
interface Savepoint {
  user: string
  /** Name of the browser window, which survives a reload. */
  window: string
  time: number
  screen: RouteName
  params: object
  /** What the earlier screens have loaded and chosen. */
  records: ReturnType<typeof heldRecords>
  parts: Record<string, unknown>
  /** The client ended while it was sending something. */
  isSending: boolean
}

/** 12 hours, a day's work: nobody wants yesterday's report in place of his home. */
const LASTS = 12 * 3_600_000

/** Screens that the user needs first: he has no password, the plant does not answer, or he is not signed in. */
const BEFORE_ALL: readonly RouteName[] = ['setpwd', 'networkerror', 'pwdlogin']

/** What the last client has saved. Reading it at once also opens the storage for a page that closes soon. */
let left: Promise<unknown> = Promise.resolve()
let returning: Savepoint | undefined
let isKept = false
let isWanted = false

/** From now on, the next client can continue where this one ends. */
export function followScreens(): void {
  window.name ||= randomString(16)
  left = LastingText.get().catch(DebugLog.log)
  document.addEventListener('visibilitychange', () => document.hidden && saveScreen())
  window.addEventListener('pagehide', () => void saveScreen())
  router.afterEach((to, from, failure) => {
    if (failure) return
    const back = returning?.screen === to.name ? returning : undefined
    returning = undefined
    handParts(back?.parts ?? {})
    if (back) welcomeBack(back)
    else if (isKept || to.name === 'pwdlogin') void forget()
    isKept = back !== undefined
    isWanted = false
    // When the start page closes, the sign-in has been checked.
    if (from.name === 'root' && !BEFORE_ALL.includes(to.name as RouteName)) void goOnThere()
  })
}

/** Saves the screen for the next client, if something is filled in or with `always`; resolves when that is done. */
export async function saveScreen({ always = false } = {}): Promise<void> {
  const [user, screen] = [currentUser(), navigation.currentRoute()]
  if (!user || !screen || asksSecret()) return
  const parts = readParts()
  isWanted ||= always
  if (!isWanted && !Object.keys(parts).length) return isKept ? forget() : undefined
  const [params, records] = [heldParams.value, heldRecords()]
  const isSending = isActing() && !Object.values(parts).includes(OUT)
  const place = { user, window: window.name, time: Date.now(), screen, params }
  isKept = true
  await LastingText.set(JSON.stringify({ ...place, records, parts, isSending } satisfies Savepoint)).catch(DebugLog.log)
}

async function goOnThere(): Promise<void> {
  const text = await left
  if (typeof text !== 'string') return
  const saved = JSON.parse(text) as Savepoint
  // In a browser, only the window that saved the screen goes on with it; an app has just one window.
  if (platform.device.platform === 'browser' && saved.window !== window.name) return
  const isOver = saved.user !== currentUser() || Date.now() - saved.time > LASTS
  if (isOver || saved.screen === navigation.currentRoute()) return forget()
  returning = saved
  // After a reload the browser still knows the way back from this screen.
  navigation.openRoute(saved.screen, saved.params as ParamsOf<RouteName>, { replace: hasWayBack() })
}

/** Runs before the screen is set up, so that the screen's own messages can replace these. */
function welcomeBack({ records, parts, isSending }: Savepoint): void {
  giveBackRecords(records)
  if (!Object.keys(parts).length) return
  if (!isSending) return tell('已恢复您未提交的内容', 'success')
  const message = '上次提交没有收到回复，可能已经成功，请核对后再提交'
  showAlert({ title: '已恢复您填写的内容', message, kind: 'info' })
}

async function forget(): Promise<void> {
  isKept = false
  await LastingText.remove().catch(DebugLog.log)
}

function currentUser(): string | undefined {
  const { getUserToken, getUserId, getUserTenantID, getUserRoleGroup } = useLoginStore()
  return getUserToken ? [getUserId, getUserTenantID, getUserRoleGroup?.name].join() : undefined
}

/** A screen that asks for a password or a code by SMS is never saved. */
function asksSecret(): boolean {
  return document.querySelector('input[type=password], input[autocomplete=one-time-code]') !== null
}
