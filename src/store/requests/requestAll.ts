import type { ApiActionPayload, Value } from '../types'
import { request, type RequestOptions } from './request'

/** Requests all rows of a list at once and passes them to `keep`; a reply without any counts as an empty list. */
export async function requestAll<T>(
  payload: ApiActionPayload,
  options: Pick<RequestOptions, 'url' | 'prefix' | 'slot'>,
  keep: (rows: Value<T[]>) => void,
): Promise<T[]> {
  const reply = await request<T[] | null | undefined>(payload, { ...options, data: { ...payload.data, limit: -1 } })
  const rows = reply.data ?? []
  keep({ value: rows })
  return rows
}
