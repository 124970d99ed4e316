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

/** By address: the screen on which the user was when an answer was lost, and what he had sent. */
const unanswered = new Map<string, { screen: number; body: string }>()

/** Keeps the user from creating something twice: after a lost answer, he is asked before it is sent again. */
export async function createOnce<T>(attempt: Attempt, send: () => Promise<T>): Promise<T> {
  const { url, body, question } = attempt
  const screen = currentScreen()
  const last = unanswered.get(url)
  const isSame = last && (last.screen === screen || last.body === body)
  if (isSame && !(await askUser('提示', question, { yes: '是', no: '否' }))) throw new Declined()
  try {
    const reply = await send()
    unanswered.delete(url)
    return reply
  } catch (error) {
    if (error instanceof RequestError && error.isUnanswered) unanswered.set(url, { screen, body })
    else unanswered.delete(url)
    throw error
  }
}
