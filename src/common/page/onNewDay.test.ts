import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { RequestError } from '@/store/requests/requestError'
import { onNewDay } from './onNewDay'
import { retryUntilLoaded } from './retryUntilLoaded'

const MINUTE = 60_000
const noResponse = new RequestError('Network Error', 'scheduler:')
const rejection = new RequestError('failed', 'scheduler:', {
  status: 400,
  statusText: '',
  data: { message: 'no right' },
})

beforeEach(() => void vi.useFakeTimers({ now: new Date('2024-05-31T23:50:30') }))
afterEach(() => void vi.useRealTimers())

function openScreen() {
  const load = vi.fn(() => Promise.resolve())
  const reload = vi.fn<() => Promise<void>>()
  function setup() {
    reload.mockImplementation(retryUntilLoaded(load))
    onNewDay(reload)
  }
  mount({ setup, render: () => null })
  return { load, reload }
}

it('reloads at midnight, and retries until the service accepts or rejects the request', async () => {
  const { load, reload } = openScreen()
  await vi.advanceTimersByTimeAsync(9 * MINUTE)
  expect(reload).not.toHaveBeenCalled()

  load.mockRejectedValueOnce(noResponse).mockRejectedValueOnce(noResponse).mockRejectedValueOnce(rejection)
  await vi.advanceTimersByTimeAsync(10 * MINUTE)
  expect([load.mock.calls.length, reload.mock.calls.length]).toEqual([3, 1])

  await vi.advanceTimersByTimeAsync(24 * 60 * MINUTE)
  expect([load.mock.calls.length, reload.mock.calls.length]).toEqual([4, 2])
})

it('retries immediately when the device is back online', async () => {
  const { load, reload } = openScreen()
  load.mockRejectedValueOnce(noResponse)
  await reload()
  window.dispatchEvent(new Event('online'))
  await vi.advanceTimersByTimeAsync(0)
  expect(load).toHaveBeenCalledTimes(2)
})
