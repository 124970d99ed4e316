import { MessageCatalogue } from '@/config/messages'
import { alertUser } from '@/ui/alert'
import { singleFlight } from '@/util/values'
import { AppBus } from '../appBus'
import { endSession } from './endSession'
import { withTabLock } from './withTabLock'
import { getSignIn, adoptNewToken } from './savedSignIn'
import { RequestError } from '../requests/requestError'
import { showTips } from '../requests/tips'
import { currentSession } from './session'

/** Refusals that concern the user himself, whatever was requested: only a new sign-in helps. */
const SESSION_ERRORS = [
  'please switch to actual tenant',
  'user password changed',
  'account login from other device',
  'token is expired',
]
/** These mean the same, unless they are about something that the user has just typed or chosen. */
const CREDENTIAL_ERRORS = ['tenant access denied', 'incorrect Username or Password', 'account not found']

const STORAGE_SYNC_MS = 500

/**
 * What a failure means for the sign-in whose token was used; undefined when it is about something else.
 * - `renewed`: another tab has got a new token, with which the request can be sent again
 * - `ended`: he is on the login page, which shows the reason
 */
export async function checkSessionError(
  error: RequestError,
  token: string | undefined,
  keepsSession = false,
): Promise<'renewed' | 'ended' | undefined> {
  if (!token) return undefined
  const session = currentSession()
  const isUnclear = error.response?.status === 401 && !error.isForbidden && !keepsSession
  const text = findSessionError(error, keepsSession) ?? (isUnclear ? await verifyTokenWithService(token) : undefined)
  if (session !== currentSession()) return 'ended'
  if (!text) return undefined
  // Another tab may be about to get the token that takes this one's place, and what it stores is seen here a bit later.
  await withTabLock(() => Promise.resolve())
  if (getSignIn().token === token) await new Promise((go) => setTimeout(go, STORAGE_SYNC_MS))
  if (session !== currentSession()) return 'ended'

  const kept = getSignIn().token
  const hasRenewed = kept && kept !== token
  if (hasRenewed && adoptNewToken()) return 'renewed'
  if (hasRenewed) {
    void restartForOtherTenant()
    return 'ended'
  }
  showTips(AppBus.vm, { type: 'localError', prefix: 'login:', text })
  endSession()
  return 'ended'
}

/** In another tab the user has gone on to another plant, whose records must not mix with these. */
const restartForOtherTenant = singleFlight(async () => {
  const message = '您已在其他窗口切换搅拌站，页面将重新打开'
  await alertUser({ title: '搅拌站已切换', message, kind: 'info' })
  AppBus.vm.restart()
})

/** The refusal in the words of the sign-in service. */
function findSessionError({ serverMessage }: RequestError, keepsSession = false): string | undefined {
  const all = keepsSession ? SESSION_ERRORS : [...SESSION_ERRORS, ...CREDENTIAL_ERRORS]
  // Some servers add the time to "token is expired".
  return all.find((words) => `${serverMessage} `.startsWith(`${words} `))
}

/** Status 401 in other words may also be about a right that he lacks: the user service knows whether he is signed in. */
async function verifyTokenWithService(token: string): Promise<string | undefined> {
  try {
    await AppBus.vm.readAuthInfo({ authorization: { Authorization: `Bearer ${token}` } })
  } catch (error) {
    if (!(error instanceof RequestError)) return undefined
    const refusal = findSessionError(error)
    if (refusal || error.response?.status !== 401) return refusal
    return MessageCatalogue[`login:${error.serverMessage}`] ? error.serverMessage : 'token is expired'
  }
  return undefined
}
