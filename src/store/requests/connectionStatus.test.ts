import { AxiosError, CanceledError, type AxiosAdapter } from 'axios'
import { beforeEach, expect, it, vi } from 'vitest'
import { isConnectionPoor } from './connectionStatus'
import { sendHttp } from './http'

beforeEach(() => {
  vi.useFakeTimers()
  return () => vi.useRealTimers()
})

const hang: AxiosAdapter = ({ signal }) =>
  new Promise((_, reject) => signal?.addEventListener?.('abort', () => reject(new CanceledError())))
const fail: AxiosAdapter = () => Promise.reject(new AxiosError('Network Error'))
const refuse: AxiosAdapter = (config) => {
  const response = { status: 409, statusText: '', data: {}, headers: {}, config }
  return Promise.reject(new AxiosError('Conflict', undefined, config, undefined, response))
}

/** Sends a request, and returns whether the connection counts as poor after some seconds. */
async function send(adapter: AxiosAdapter, seconds: number, signal?: AbortSignal): Promise<boolean> {
  void sendHttp({ url: '/', timeout: 60_000, readOnly: true, adapter, signal }).catch(() => undefined)
  await vi.advanceTimersByTimeAsync(seconds * 1000)
  return isConnectionPoor.value
}

it('reports a poor connection after eight seconds without any response, until one arrives', async () => {
  expect(await send(hang, 5)).toBe(false)
  // One slow service doesn't matter while others respond, even if they refuse the request.
  expect(await send(refuse, 20)).toBe(false)
  expect(await send(fail, 5)).toBe(false)
  expect(await send(hang, 4)).toBe(true)
  expect(await send(refuse, 0)).toBe(false)
})

it('ignores aborted requests', async () => {
  const search = new AbortController()
  await send(hang, 5, search.signal)
  search.abort()
  expect(await send(hang, 5)).toBe(false)
  expect(await send(hang, 4)).toBe(true)
})
