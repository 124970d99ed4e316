import { askUser } from '@/util/alert'
import { RequestError } from './requestError'
import { currentScreen, Declined } from './wanted'

/** Questions before something is sent again whose last answer was lost. */
export const SENT_BEFORE = '上次提交没有收到回复，可能已经提交，是否再次提交?'
export const BOOKED_BEFORE = '上次下单没有收到回复，订单可能已经提交，是否再次下单?'

interface Attempt {
  url: string
  /** What is to be created. */
  body: string
  /** What the user is asked when an earlier try may have arrived. */
  question: string
}

/** What was sent, and the screen from which. */
interface Sent {
  screen: number
  body: string
}

/** By address: what is still waiting for its answer, and what has lost it. */
const underWay = new Map<string, Sent>()
const unanswered = new Map<string, Sent>()

/** Keeps the user from creating something twice: after a lost answer, he is asked before it is sent again. */
export async function createOnce<T>(attempt: Attempt, send: () => Promise<T>): Promise<T> {
  const { url, body, question } = attempt
  const sent = { screen: currentScreen(), body }
  const last = unanswered.get(url)
  const isSame = last && (last.screen === sent.screen || last.body === body)
  if (isSame && !(await askUser('提示', question, { yes: '是', no: '否' }))) throw new Declined()
  // What a phone sends while it is offline arrives nowhere.
  const leaves = navigator.onLine
  if (leaves) underWay.set(url, sent)
  try {
    const reply = await send()
    unanswered.delete(url)
    return reply
  } catch (error) {
    // A refusal says nothing about an earlier try.
    if (leaves && error instanceof RequestError && error.isUnanswered) unanswered.set(url, sent)
    throw error
  } finally {
    underWay.delete(url)
  }
}

/** What may have arrived from the current screen, by address. With `isAnswered`, nothing is under way any more. */
export function heldDoubts({ isAnswered }: { isAnswered: boolean }): Record<string, string> {
  const all = [...unanswered, ...(isAnswered ? [] : underWay)]
  return Object.fromEntries(
    all.filter(([, { screen }]) => screen === currentScreen()).map(([url, { body }]) => [url, body]),
  )
}

/** Asks on the current screen about what an earlier client has sent from it. */
export function giveBackDoubts(doubts: Record<string, string>): void {
  for (const [url, body] of Object.entries(doubts)) unanswered.set(url, { screen: currentScreen(), body })
}
