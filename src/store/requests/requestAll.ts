import type { ApiActionPayload, Value } from '../types'
import { request, type RequestOptions } from './request'

/** Asks for all rows of a list at once and has them kept; a reply without any is an empty list. */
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
