import { MessageCatalogue } from '@/config/messages'
import { alertUser } from '@/ui/alert'
import { singleFlight } from '@/util/values'
import { AppBus } from '../appBus'
import { endSession } from './endSession'
import { withTabLock } from './withTabLock'
import { getSignIn, adoptNewToken } from './savedSignIn'
import { RequestError } from '../requests/requestError'
import { currentSession } from './session'
import { mayBeReplaced } from './trackRenewal'

/** Server messages that mean that the session is invalid, whatever was requested. The user must sign in again. */
const SESSION_ERRORS = [
  'please switch to actual tenant',
  'user password changed',
  'account login from other device',
  'token is expired',
]
/** These mean the same, unless they refer to the user's input, such as a password or a plant. */
const CREDENTIAL_ERRORS = ['tenant access denied', 'incorrect Username or Password', 'account not found']

const STORAGE_SYNC_MS = 500

/**
 * Checks whether a request failed because its token is no longer valid. Returns undefined if there is another reason.
 * - `renewed`: the token has been renewed meanwhile, usually by another tab. The request can be sent again.
 * - `ended`: the session has ended, or the app restarts. The user is told why.
 *
 * With `keepsSession`, errors that may refer to the user's input don't end the session.
 */
export async function checkSessionError(
  error: RequestError,
  token: string | undefined,
  keepsSession = false,
): Promise<'renewed' | 'ended' | undefined> {
  if (!token) return undefined
  const session = currentSession()
  const mayBeSessionError = error.response?.status === 401 && !error.isForbidden && !keepsSession
  const text =
    findSessionError(error, keepsSession) ?? (mayBeSessionError ? await verifyTokenWithService(token) : undefined)
  if (session !== currentSession()) return 'ended'
  if (!text) return undefined
  // Another tab may be renewing the token. Wait for it, and then until the new token is visible in this tab's storage.
  await withTabLock(() => Promise.resolve())
  if (getSignIn().token === token) await new Promise((resolve) => setTimeout(resolve, STORAGE_SYNC_MS))
  if (session !== currentSession()) return 'ended'

  const latestToken = getSignIn().token
  if (latestToken && latestToken !== token) {
    if (adoptNewToken()) return 'renewed'
    // The new token is for another plant.
    void restartForOtherTenant()
    return 'ended'
  }
  endSession(text === 'account login from other device' && mayBeReplaced(token) ? 'session expired' : text)
  return 'ended'
}

/** Restarts the app after the user has switched to another plant in another tab. The records of both must not mix. */
const restartForOtherTenant = singleFlight(async () => {
  const message = '您已在其他窗口切换搅拌站，页面将重新打开'
  await alertUser({ title: '搅拌站已切换', message, kind: 'info' })
  AppBus.vm.restart()
})

/** Returns the known session error with which the server's message begins. */
function findSessionError({ serverMessage }: RequestError, keepsSession = false): string | undefined {
  const all = keepsSession ? SESSION_ERRORS : [...SESSION_ERRORS, ...CREDENTIAL_ERRORS]
  // Some servers add the time to "token is expired".
  return all.find((message) => `${serverMessage} `.startsWith(`${message} `))
}

/**
 * Asks the user service whether the token is valid, because status 401 can also mean that the user lacks a right.
 * Returns the error message if the token is invalid.
 */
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
