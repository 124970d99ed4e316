import { flushPromises } from '@vue/test-utils'
import { expect, it, onTestFinished, vi } from 'vitest'
import { effectScope, reactive, ref } from 'vue'
import type { StatisticsRow } from '@/store/records/statistics'
import { beginSession } from '@/store/session/session'
import { StatisticsPresets } from '../charts/statisticsPresets'
import { useMonthlyStatistics } from './useMonthlyStatistics'

function open(initialProject: string | undefined, isReturning: boolean) {
  const project = ref(initialProject)
  const list = reactive({ refreshes: 0, savedScrollTop: isReturning ? 0 : undefined })
  const replies: ((rows: StatisticsRow[]) => void)[] = []
  const fetch = vi.fn(() => new Promise<StatisticsRow[]>((resolve) => replies.push(resolve)))
  const query = () => (project.value ? StatisticsPresets.customer.monthlyAboutOrders(project.value) : undefined)
  const screen = effectScope()
  const month = screen.run(() => useMonthlyStatistics(list, query, fetch))
  return {
    list,
    project,
    fetch,
    shown: () => month?.value?.[0]?.name,
    leave: () => screen.stop(),
    /** Responds to the latest request, or to an earlier one. */
    reply: (name: string, request = replies.length - 1) => replies[request]?.([{ name, start: '' }]),
  }
}

it('shows cached statistics of the same project when the user comes back, and then reloads them', async () => {
  const first = open('a', false)
  first.list.refreshes += 1
  await vi.waitFor(() => expect(first.fetch).toHaveBeenCalledOnce())
  expect(first.shown()).toBeUndefined()
  first.reply('10')
  await vi.waitFor(() => expect(first.shown()).toBe('10'))
  first.leave()

  const second = open('a', true)
  expect(second.shown()).toBe('10')
  second.reply('11')
  await vi.waitFor(() => expect(second.shown()).toBe('11'))
  second.leave()

  const other = open('b', true)
  expect([other.shown(), other.fetch.mock.calls.length]).toEqual([undefined, 1])
  other.leave()
  beginSession()
  expect(open('a', true).shown()).toBeUndefined()
})

it("never shows last month's statistics while this month's are loading", async () => {
  vi.useFakeTimers({ now: new Date('2024-05-31T20:00'), toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  const evening = open('a', true)
  evening.reply('300')
  await vi.waitFor(() => expect(evening.shown()).toBe('300'))
  evening.leave()
  vi.setSystemTime(new Date('2024-06-01T07:00'))
  const morning = open('a', true)
  expect(morning.shown()).toBeUndefined()
  morning.leave()
})

it('ignores the late response for a project that is no longer selected', async () => {
  const screen = open('a', true)
  screen.project.value = 'b'
  screen.list.refreshes += 1
  await vi.waitFor(() => expect(screen.fetch).toHaveBeenCalledTimes(2))
  screen.reply('20')
  await vi.waitFor(() => expect(screen.shown()).toBe('20'))
  screen.reply('10', 0)
  await flushPromises()
  expect(screen.shown()).toBe('20')
  screen.leave()
})

it('sends no request until the project has loaded', () => {
  const screen = open(undefined, true)
  expect([screen.shown(), screen.fetch.mock.calls.length]).toEqual([undefined, 0])
  screen.leave()
})
