import type { Value } from '../types'

/** Passes the response to a setter of the store, and returns it. */
export async function storeResponse<Answer>(
  asked: Promise<Answer>,
  keep: (answer: Value<Answer>) => void,
): Promise<Answer> {
  const value = await asked
  keep({ value })
  return value
}
