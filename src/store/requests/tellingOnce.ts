import { RequestError } from './requestError'

/** For requests that are repeated: the user is told of a failure once, until there is an answer again. */
export function tellingOnce() {
  let hasFailed = false

  return async function once<T>(ask: (options: { tip: boolean }) => Promise<T>): Promise<T> {
    try {
      const answer = await ask({ tip: !hasFailed })
      hasFailed = false
      return answer
    } catch (error) {
      hasFailed ||= error instanceof RequestError
      throw error
    }
  }
}
