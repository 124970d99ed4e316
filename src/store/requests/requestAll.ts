import type { ApiActionPayload } from '../types'
import { request, type RequestOptions } from './request'

/** Requests all rows of a list at once; a reply without any counts as an empty list. */
export async function requestAll<T>(
  payload: ApiActionPayload,
  options: Pick<RequestOptions, 'url' | 'prefix' | 'slot'>,
): Promise<T[]> {
  const reply = await request<T[] | null | undefined>(payload, { ...options, data: { ...payload.data, limit: -1 } })
  return reply.data ?? []
}
