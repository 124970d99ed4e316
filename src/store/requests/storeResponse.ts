import type { Value } from '../types'

/** Passes the response of a request to a setter of the store, and returns it. */
export async function storeResponse<T>(request: Promise<T>, set: (response: Value<T>) => void): Promise<T> {
  const value = await request
  set({ value })
  return value
}
