import { mount } from '@vue/test-utils'
import { defineComponent, effectScope } from 'vue'
import { expect, onTestFinished, test, vi } from 'vitest'
import { RequestError } from '@/store/requests/requestError'
import { useDataLoader, type DataLoader } from './useDataLoader'

type Respond = (data: number | Promise<number>) => void

/** Loads data on a screen that can be left. The test decides when each request resolves. */
function openScreen() {
  const respond: Record<string, Respond> = {}
  const screen = effectScope()
  const fetch = (period: string) => new Promise<number>((resolve) => (respond[period] = resolve))
  const loader = screen.run(() => useDataLoader(fetch)) as DataLoader<string, number>
  return { loader, respond, leave: () => screen.stop() }
}

/** Loads data on a mounted screen, which also reloads it at midnight and after connection errors. */
function mountLoader(fetch: () => Promise<number>, options?: { autoReload: boolean }) {
  const setup = () => ({ loader: useDataLoader<string, number>(fetch, options) })
  return mount(defineComponent({ setup, render: () => null })).vm.loader
}

function createDeferred() {
  let [resolve, reject]: [(data: number) => void, (error: Error) => void] = [() => undefined, () => undefined]
  const promise = new Promise<number>((...callbacks) => ([resolve, reject] = callbacks))
  return { promise, resolve, reject }
}

const state = ({ params, data, busy, failed }: DataLoader<string, number>) => ({ params, data, busy, failed })

test('keeps the data of the latest request when an earlier one resolves last', async () => {
  const { loader, respond } = openScreen()
  const loads = [loader.load('today'), loader.load('year')]
  respond.year?.(12)
  await loads[1]
  respond.today?.(1)
  await loads[0]
  expect(state(loader)).toEqual({ params: 'year', data: 12, busy: false, failed: false })
})

test('keeps the previous data after a failure, until a request succeeds', async () => {
  const { loader, respond } = openScreen()
  const load = async (period: string, response: number | Promise<number>) => {
    const loading = loader.load(period)
    respond[period]?.(response)
    await loading
  }
  await load('today', 1)
  await load('year', Promise.reject(new RequestError('out of order', 'scheduler:')))
  expect(state(loader)).toEqual({ params: 'today', data: 1, busy: false, failed: true })
  await load('year', 12)
  expect(state(loader)).toEqual({ params: 'year', data: 12, busy: false, failed: false })
})

test("clears yesterday's data at midnight, even if loading today's data fails", async () => {
  vi.useFakeTimers({ now: new Date('2024-05-20T23:59:30') })
  onTestFinished(() => void vi.useRealTimers())
  const fetch = vi.fn(() => Promise.resolve(300))
  const loader = mountLoader(fetch)
  await loader.load('today')
  fetch.mockRejectedValueOnce(new RequestError('Network Error', 'scheduler:'))
  await vi.advanceTimersByTimeAsync(60_000)
  expect(state(loader)).toEqual({ params: 'today', data: undefined, busy: false, failed: true })
  fetch.mockResolvedValueOnce(40)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(state(loader)).toEqual({ params: 'today', data: 40, busy: false, failed: false })

  // At the next midnight, the user loads the data again before the automatic request has a response. The user's request
  // fails, so the data is loaded once more.
  const { resolve, promise } = createDeferred()
  fetch.mockReturnValueOnce(promise)
  await vi.advanceTimersByTimeAsync(24 * 3_600_000)
  const userRequest = createDeferred()
  fetch.mockReturnValueOnce(userRequest.promise)
  void loader.load('today')
  resolve(7)
  await vi.advanceTimersByTimeAsync(100)
  userRequest.reject(new RequestError('Network Error', 'scheduler:'))
  fetch.mockResolvedValueOnce(50)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(state(loader)).toEqual({ params: 'today', data: 50, busy: false, failed: false })
})

test('loads data only once with `autoReload: false`, even if midnight passes', async () => {
  vi.useFakeTimers({ now: new Date('2024-05-20T23:59:30') })
  onTestFinished(() => void vi.useRealTimers())
  const fetch = vi.fn(() => Promise.resolve(36))
  const loader = mountLoader(fetch, { autoReload: false })
  await loader.load('trucks')
  await vi.advanceTimersByTimeAsync(180_000)
  expect([loader.data, fetch.mock.calls]).toEqual([36, [['trucks', expect.anything()]]])
})

test('ignores a response that arrives after the user has left the screen', async () => {
  const { loader, respond, leave } = openScreen()
  const loading = loader.load('today')
  leave()
  respond.today?.(1)
  await loading
  expect(loader.data).toBeUndefined()
})
