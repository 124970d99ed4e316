import { LocalStore } from '@/util/localStore'
import { RequestError } from '../requests/requestError'

/**
 * Renews a token, and remembers it until the service has responded, even if the app restarts. Without a response, the
 * service may have replaced the token. It then refuses the old one, as if the user had signed in on another device.
 */
export async function trackRenewal<T>(token: string, renew: () => Promise<T>): Promise<T> {
  const hadNoResponse = mayBeReplaced(token)
  LocalStore.set('renewedToken', token)
  try {
    return await renew()
  } catch (error) {
    const isRefused = error instanceof RequestError && !error.hasNoServiceResponse
    if (isRefused && !hadNoResponse) LocalStore.remove('renewedToken')
    throw error
  }
}

/** Whether the service may have replaced this token, although the app has not received the new one. */
export function mayBeReplaced(token: string): boolean {
  return LocalStore.get('renewedToken') === token
}
