import { EventNames } from '@/flow/eventNames'
import { FlowTable } from '@/flow/flowTable'
import { runFlow } from '@/flow/runFlow'
import { endSession } from '@/store/session/endSession'
import { getSignIn } from '@/store/session/savedSignIn'
import { RequestError } from '@/store/requests/requestError'
import { currentScreen } from '@/store/requests/context'
import { currentSession } from '@/store/session/session'
import { DateUtil } from '@/util/dateUtil'
import { waitForNavigation, navigation } from './navigation'

/** Runs a flow that opens the user's first screen. If it stops before that, an error page lets the user try again. */
export async function openFirstScreen(...flow: Parameters<typeof runFlow>): Promise<void> {
  const screen = currentScreen()
  const session = currentSession()
  const { stoppedAt, failure } = await runFlow(...flow)
  await waitForNavigation()
  // A hot update also stops the flow, but then the app restarts by itself.
  const isStuck = stoppedAt && stoppedAt !== EventNames.eCheckCHCPUpdate && screen === currentScreen()
  if (!isStuck || session !== currentSession()) return
  const err = failure ?? new RequestError('unknown error', '')
  navigation.openRoute('networkerror', { err }, { replace: true })
}

/** Continues the saved session, or opens the login page if the session has expired. */
export async function mCheckAndRefresh(): Promise<void> {
  const { token, expire, tid } = getSignIn()
  if (DateUtil.getLocalTimestamp() > DateUtil.string2Timestamp(expire))
    return endSession(token ? 'session expired' : undefined)
  // "TEMP" also means that the account has no plant.
  const withoutTenant = tid === '' || tid === 'TEMP'
  await openFirstScreen(withoutTenant ? FlowTable.common.refreshAccountToken : FlowTable.common.refreshToken, {
    refreshToken: () => ({ tid: tid ?? '' }),
  })
}

/**
 * Signs the user out if the session has expired while the app was in the background. If its expiry time is missing, the
 * session continues.
 */
export function mCheck(): void {
  const { token, expire } = getSignIn()
  const expiry = DateUtil.string2Timestamp(expire)
  if (token && expiry !== 0 && DateUtil.getLocalTimestamp() > expiry) endSession('session expired')
}
