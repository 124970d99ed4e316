import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { RequestError } from '@/store/requests/requestError'
import { onNewDay } from './onNewDay'

const MINUTE = 60_000
const lost = new RequestError('Network Error', 'scheduler:')
const refused = new RequestError('failed', 'scheduler:', { status: 400, statusText: '', data: { message: 'no right' } })

beforeEach(() => void vi.useFakeTimers({ now: new Date('2024-05-31T23:50:30') }))
afterEach(() => void vi.useRealTimers())

function openScreen() {
  const load = vi.fn(() => Promise.resolve())
  const forget = vi.fn()
  let now = () => Promise.resolve()
  mount({ setup: () => void (now = onNewDay(load, forget)), render: () => null })
  return { load, forget, now }
}

it('forgets yesterday at midnight, and asks until there is an answer or a refusal', async () => {
  const { load, forget } = openScreen()
  await vi.advanceTimersByTimeAsync(9 * MINUTE)
  expect([load.mock.calls.length, forget.mock.calls.length]).toEqual([0, 0])

  load.mockRejectedValueOnce(lost).mockRejectedValueOnce(lost).mockRejectedValueOnce(refused)
  await vi.advanceTimersByTimeAsync(10 * MINUTE)
  expect([load.mock.calls.length, forget.mock.calls.length]).toEqual([3, 1])

  await vi.advanceTimersByTimeAsync(24 * 60 * MINUTE)
  expect([load.mock.calls.length, forget.mock.calls.length]).toEqual([4, 2])
})

it('asks at once when the line is back', async () => {
  const { load, now } = openScreen()
  load.mockRejectedValueOnce(lost)
  await now()
  window.dispatchEvent(new Event('online'))
  await vi.advanceTimersByTimeAsync(0)
  expect(load).toHaveBeenCalledTimes(2)
})
