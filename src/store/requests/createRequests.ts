import { askUser } from '@/ui/alert'
import { Cancelled, currentScreen } from './context'
import { hasNoServiceResponse } from './requestError'

/*
 * Sends create requests that have the option `confirmResend`, because their records cannot be looked up. If such a
 * request gets no response, the service may have received it. The user must then confirm before it is sent again, so
 * that nothing is created twice.
 */

/** The questions to the user before a create request without a response is sent again. */
export const CONFIRM_RESEND = '上次提交没有收到回复，可能已经提交，是否再次提交?'
export const CONFIRM_REORDER = '上次下单没有收到回复，订单可能已经提交，是否再次下单?'

/** A create request that the service may have received, although no response has arrived. */
export interface UnconfirmedCreate {
  url: string
  body: string
  /** The text that asks the user whether to send it again. */
  question: string
  /** A refused request is removed from the list as soon as its failure has been handled. */
  status: 'inFlight' | 'noResponse' | 'refused'
  /** True if the user has agreed to the next attempt. */
  isConfirmed?: boolean
  /**
   * The screen that sent this request. The next request from this screen to the same URL counts as a repetition, even
   * if the user has edited the input. Undefined after an edited repetition has succeeded: from then on, only a request
   * with the same input counts as a repetition.
   */
  screen?: number
}

const unconfirmedCreates = new Set<UnconfirmedCreate>()

/** Sends a create request. If the service may have received it before, the user must confirm first. */
export async function sendCreate<T>(
  { url, body, question }: Pick<UnconfirmedCreate, 'url' | 'body' | 'question'>,
  send: (attempt: UnconfirmedCreate) => Promise<T>,
): Promise<T> {
  const screen = currentScreen()
  const attempt: UnconfirmedCreate = { url, body, question, screen, status: 'inFlight' }
  const hasSameInput = (earlier: UnconfirmedCreate) => earlier.body === body
  const mayHaveBeenEdited = (earlier: UnconfirmedCreate) => earlier.status === 'noResponse' && earlier.screen === screen
  const earlierAttempts = [...unconfirmedCreates].filter(
    (earlier) => earlier.url === url && (hasSameInput(earlier) || mayHaveBeenEdited(earlier)),
  )
  if (earlierAttempts.length && !(await confirmEarlierCreates(earlierAttempts))) throw new Cancelled()
  for (const earlier of earlierAttempts) earlier.isConfirmed = false
  // A request that is sent while the device is offline cannot reach the service.
  if (navigator.onLine) unconfirmedCreates.add(attempt)
  try {
    const reply = await send(attempt)
    for (const earlier of earlierAttempts) {
      if (hasSameInput(earlier)) unconfirmedCreates.delete(earlier)
      else earlier.screen = undefined
    }
    return reply
  } catch (error) {
    if (hasNoServiceResponse(error)) attempt.status = 'noResponse'
    throw error
  } finally {
    if (attempt.status !== 'noResponse') unconfirmedCreates.delete(attempt)
  }
}

/**
 * Asks the user whether create requests without a response may be sent again; by default those of the current screen.
 * Call this before reading a record that the request depends on: the record may change while a dialog is open.
 */
export async function confirmEarlierCreates(
  earlierAttempts = getUnconfirmedCreates().filter(({ status }) => status === 'noResponse'),
): Promise<boolean> {
  const unconfirmed = earlierAttempts.filter(({ isConfirmed }) => !isConfirmed)
  if (unconfirmed[0] && !(await askUser('提示', unconfirmed[0].question, { yes: '是', no: '否' }))) return false
  for (const attempt of unconfirmed) attempt.isConfirmed = true
  return true
}

/** Returns the create requests from the current screen that may have succeeded, including those in flight. */
export function getUnconfirmedCreates(): UnconfirmedCreate[] {
  return [...unconfirmedCreates].filter(({ screen, status }) => screen === currentScreen() && status !== 'refused')
}

/** Restores the requests that were saved in a draft, as if the current screen had sent them. */
export function restoreUnconfirmedCreates(saved: UnconfirmedCreate[]): void {
  for (const attempt of saved) {
    unconfirmedCreates.add({ ...attempt, screen: currentScreen(), status: 'noResponse' })
  }
}
