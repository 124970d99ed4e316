import { RequestError } from '@/store/requests/requestError'
import { tell } from '@/store/tell'

/**
 * Whether a form was refused because its record has left the state it was in: somebody else has done it, or an earlier
 * try did whose answer was lost. Then there is nothing left to send, and the user is told.
 */
export async function movedOn(
  error: unknown,
  state: string,
  read: () => Promise<{ data: { state: string } }>,
): Promise<boolean> {
  if (!(error instanceof RequestError) || !error.response || (await read()).data.state === state) return false
  tell('状态已变更，请查看最新状态', 'info')
  return true
}
