import { RequestError } from '@/store/requests/requestError'
import { oneAtATime } from '@/util/values'

/**
 * What a form goes by, such as the plant's settings and lists: a form opens once that is known, so that nothing built in
 * is shown or sent in its place. The returned function asks for what is still missing, and rejects if nobody answers. What a
 * service refuses, the form does without.
 */
export function onceKnown(...questions: (() => Promise<unknown>)[]): () => Promise<void> {
  const missing = new Set(questions)
  async function answer(ask: () => Promise<unknown>): Promise<void> {
    await ask().catch((error: unknown) => {
      if (!(error instanceof RequestError) || error.isUnanswered) throw error
    })
    missing.delete(ask)
  }
  return oneAtATime(async () => void (await Promise.all([...missing].map(answer))))
}
