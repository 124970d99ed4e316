import { mount } from '@vue/test-utils'
import { defineComponent, effectScope } from 'vue'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { RequestError } from '@/store/requests/requestError'
import type { PickerRow, Query } from './analysis'
import { periodTabs } from './periods'
import { useChartData } from './useChartData'

const networkError = new RequestError('Network Error', 'boss:')
let screen = effectScope()
afterEach(() => screen.stop())

/** Opens a chart with periods and names to choose from. `sentQueries` returns the queries that it has sent. */
function openChart(picker: Omit<PickerRow, 'key' | 'label'>, load = async (query: Query) => query) {
  screen = effectScope()
  const spy = vi.fn(load)
  const controls = [{ key: 'area', label: '地区', ...picker }, periodTabs('thisYear', 'lastYear')]
  const chart = screen.run(() => useChartData({ controls, load: spy }))
  if (!chart) throw new Error('the screen is closed')
  return { chart, sentQueries: () => spy.mock.calls.map(([query]) => query) }
}
const waitUntilLoaded = async (busy: () => boolean) => vi.waitFor(() => expect(busy()).toBe(false))

test.each([
  ['the first name', ['杭州', '绍兴'], false, { area: '杭州' }, '杭州'],
  ['all names, which it requests with an empty string', ['杭州'], true, { area: '' }, '全部'],
  ['no name if there are none', [], false, {}, undefined],
])('a chart initially loads the data for %s', async (_what, names, all, sent, shown) => {
  const { chart, sentQueries } = openChart({ names: async () => names, all })
  await waitUntilLoaded(() => chart.loader.busy)
  expect(sentQueries()).toEqual([{ timeLimit: 'thisYear', ...sent }])
  expect(chart.query.value.area).toBe(shown)
})

test('loads the names once, or after each choice if they depend on it', async () => {
  const names = vi.fn(async ({ timeLimit }: Query) => (timeLimit === 'thisYear' ? ['杭州', '绍兴'] : ['诸暨', '绍兴']))
  for (const dependsOnOthers of [false, true]) {
    names.mockClear()
    const { chart, sentQueries } = openChart({ names, dependsOnOthers })
    await waitUntilLoaded(() => chart.loader.busy)
    await chart.choose({ timeLimit: 'lastYear' })
    expect(names).toHaveBeenCalledTimes(dependsOnOthers ? 2 : 1)
    expect(sentQueries().at(-1)).toEqual({ timeLimit: 'lastYear', area: dependsOnOthers ? '诸暨' : '杭州' })
  }
})

test('loads the data for all names if the names have failed to load twice', async () => {
  const names = () => Promise.reject(new RequestError('out of order', 'boss:'))
  const { chart, sentQueries } = openChart({ names, all: true })
  await waitUntilLoaded(() => chart.loader.busy)
  expect([chart.loader.failed, sentQueries()]).toEqual([true, []])
  await chart.choose({ timeLimit: 'lastYear' })
  expect([chart.loader.failed, sentQueries()]).toEqual([false, [{ timeLimit: 'lastYear', area: '' }]])
})

test('returns to the choice of the displayed data after a failure', async () => {
  const load = async (query: Query) => {
    if (query.timeLimit === 'lastYear') throw new RequestError('out of order', 'boss:')
    return query
  }
  const { chart } = openChart({ names: async () => ['杭州', '绍兴'] }, load)
  await waitUntilLoaded(() => chart.loader.busy)
  await chart.choose({ timeLimit: 'lastYear' })
  expect(chart.query.value).toEqual({ timeLimit: 'thisYear', area: '杭州' })
})

test('loads the data for the displayed choice when it retries after a network error', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const load = vi.fn(async (query: Query) => query)
  load.mockRejectedValueOnce(networkError).mockRejectedValueOnce(networkError)
  const setup = () => ({ chart: useChartData({ controls: [periodTabs('thisYear', 'lastYear')], load }) })
  const { chart } = mount(defineComponent({ setup, render: () => null })).vm
  await vi.advanceTimersByTimeAsync(0)
  await chart.choose({ timeLimit: 'lastYear' })
  await vi.advanceTimersByTimeAsync(60_000)
  expect([chart.query.value, chart.loader.data?.response]).toEqual([
    { timeLimit: 'lastYear' },
    { timeLimit: 'lastYear' },
  ])
})
