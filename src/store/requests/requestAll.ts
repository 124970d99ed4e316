import type { ApiActionPayload } from '../types'
import { request, type RequestOptions } from './request'

/** Loads all rows of a list at once. Returns an empty list if the response has no `data`. */
export async function requestAll<T>(
  payload: ApiActionPayload,
  options: Pick<RequestOptions, 'url' | 'prefix' | 'slot'>,
): Promise<T[]> {
  const reply = await request<T[] | null | undefined>(payload, { ...options, data: { ...payload.data, limit: -1 } })
  return reply.data ?? []
}
