import { mount } from '@vue/test-utils'
import { defineComponent, effectScope } from 'vue'
import { expect, onTestFinished, test, vi } from 'vitest'
import { RequestError } from '@/store/requests/requestError'
import { useAsyncData, type AsyncData } from './useAsyncData'

type Answer = (figures: number | Promise<number>) => void

/** Loads data on a screen that can be left. The test decides when the requests resolve. */
function openScreen() {
  const answers: Record<string, Answer> = {}
  const screen = effectScope()
  const fetch = (choice: string) => new Promise<number>((answer) => (answers[choice] = answer))
  const figures = screen.run(() => useAsyncData(fetch)) as AsyncData<string, number>
  return { figures, answers, leave: () => screen.stop() }
}

/** Loads data on a screen that stays open. */
function stayOpen(fetch: () => Promise<number>, options?: { lasting: boolean }) {
  const setup = () => ({ figures: useAsyncData<string, number>(fetch, options) })
  return mount(defineComponent({ setup, render: () => null })).vm.figures
}

function pending() {
  let [resolve, reject]: [(figures: number) => void, (error: Error) => void] = [() => undefined, () => undefined]
  const promise = new Promise<number>((...ends) => ([resolve, reject] = ends))
  return { promise, resolve, reject }
}

const state = ({ choice, reply, busy, failed }: AsyncData<string, number>) => ({ choice, reply, busy, failed })

test('keeps the data of the latest choice when an earlier request resolves last', async () => {
  const { figures, answers } = openScreen()
  const loads = [figures.load('today'), figures.load('year')]
  answers.year?.(12)
  await loads[1]
  answers.today?.(1)
  await loads[0]
  expect(state(figures)).toEqual({ choice: 'year', reply: 12, busy: false, failed: false })
})

test('keeps the previous data after a failure, until a request succeeds', async () => {
  const { figures, answers } = openScreen()
  const load = async (choice: string, answer: number | Promise<number>) => {
    const loading = figures.load(choice)
    answers[choice]?.(answer)
    await loading
  }
  await load('today', 1)
  await load('year', Promise.reject(new RequestError('out of order', 'scheduler:')))
  expect(state(figures)).toEqual({ choice: 'today', reply: 1, busy: false, failed: true })
  await load('year', 12)
  expect(state(figures)).toEqual({ choice: 'year', reply: 12, busy: false, failed: false })
})

test("clears yesterday's data at midnight, even if loading today's data fails", async () => {
  vi.useFakeTimers({ now: new Date('2024-05-20T23:59:30') })
  onTestFinished(() => void vi.useRealTimers())
  const fetch = vi.fn(() => Promise.resolve(300))
  const figures = stayOpen(fetch)
  await figures.load('today')
  fetch.mockRejectedValueOnce(new RequestError('Network Error', 'scheduler:'))
  await vi.advanceTimersByTimeAsync(60_000)
  expect(state(figures)).toEqual({ choice: 'today', reply: undefined, busy: false, failed: true })
  fetch.mockResolvedValueOnce(40)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(state(figures)).toEqual({ choice: 'today', reply: 40, busy: false, failed: false })

  // At the next midnight, the screen also sends a request itself, which gets no response.
  const { resolve, promise } = pending()
  fetch.mockReturnValueOnce(promise)
  await vi.advanceTimersByTimeAsync(24 * 3_600_000)
  const lost = pending()
  fetch.mockReturnValueOnce(lost.promise)
  void figures.load('today')
  resolve(7)
  await vi.advanceTimersByTimeAsync(100)
  lost.reject(new RequestError('Network Error', 'scheduler:'))
  fetch.mockResolvedValueOnce(50)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(state(figures)).toEqual({ choice: 'today', reply: 50, busy: false, failed: false })
})

test('loads lasting data only once, even if midnight passes', async () => {
  vi.useFakeTimers({ now: new Date('2024-05-20T23:59:30') })
  onTestFinished(() => void vi.useRealTimers())
  const fetch = vi.fn(() => Promise.resolve(36))
  const figures = stayOpen(fetch, { lasting: true })
  await figures.load('trucks')
  await vi.advanceTimersByTimeAsync(180_000)
  expect([figures.reply, fetch.mock.calls]).toEqual([36, [['trucks', expect.anything()]]])
})

test('ignores a response that arrives after the user has left the screen', async () => {
  const { figures, answers, leave } = openScreen()
  const loading = figures.load('today')
  leave()
  answers.today?.(1)
  await loading
  expect(figures.reply).toBeUndefined()
})
