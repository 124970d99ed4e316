import { expect, it, vi } from 'vitest'
import { effectScope, reactive } from 'vue'
import { useBusy } from '@/ui/useBusy'
import type { StatisticsRow } from '@/store/records/statistics'
import { StatisticsPresets } from '../charts/statisticsPresets'
import { useMonth } from './useMonth'

const store = reactive<{ rows: StatisticsRow[] }>({ rows: [] })

function open(project: string, isBack: boolean) {
  const list = reactive({ refreshes: 0, returnTo: isBack ? 0 : undefined })
  let arrive = () => {}
  const answer = new Promise<void>((resolve) => (arrive = resolve))
  const fetch = vi.fn(() => answer)
  const screen = effectScope()
  const source = {
    query: () => StatisticsPresets.customer.monthlyAboutOrders(project),
    fetch,
    held: () => store.rows,
  }
  const month = screen.run(() => useMonth(list, source))
  return {
    list,
    fetch,
    shown: () => month?.value?.[0]?.name,
    leave: () => screen.stop(),
    async reply() {
      store.rows = [{ name: project, start: '' }]
      arrive()
      await answer
    },
  }
}

it('shows the month of its own project alone, and asks again when the user left before the answer or has done something', async () => {
  const first = open('a', false)
  first.list.refreshes += 1
  await vi.waitFor(() => expect(first.fetch).toHaveBeenCalledOnce())
  await first.reply()
  expect(first.shown()).toBe('a')
  first.leave()

  const again = open('a', true)
  expect([again.shown(), again.fetch.mock.calls.length]).toEqual(['a', 0])
  again.leave()
  await useBusy().run(() => undefined)
  const afterWork = open('a', true)
  expect([afterWork.shown(), afterWork.fetch.mock.calls.length]).toEqual(['a', 1])

  const other = open('b', true)
  expect([other.shown(), other.fetch.mock.calls.length]).toEqual([undefined, 1])
  await other.reply()
  expect(other.shown()).toBe('b')
})

it('has none before it is known whose it would be', () => {
  const list = { refreshes: 0, returnTo: undefined }
  const source = { query: () => undefined, fetch: vi.fn(), held: () => [] }
  const screen = effectScope()
  expect(screen.run(() => useMonth(list, source).value)).toBeUndefined()
  screen.stop()
})
