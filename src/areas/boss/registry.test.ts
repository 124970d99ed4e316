import { mount } from '@vue/test-utils'
import { h } from 'vue'
import { expect, test, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { signInAs, useTestStore } from '@/testing/testStore'
import { AnalysisComponentRegistry, type ChartName } from './registry'

useTestStore()
const server = useLocalServer()

test('every chart handles an empty response without errors', async () => {
  await signInAs('groupBoss', server)
  server.fail({ path: '/boss/api/v1', status: 200 })
  // Other exports of the chart files don't begin with `Com`.
  const names = Object.keys(AnalysisComponentRegistry).filter((name) => name.startsWith('Com')) as ChartName[]
  const charts = names.map((name) => AnalysisComponentRegistry[name])
  const errorHandler = vi.fn()
  const page = mount(
    () =>
      h(
        'main',
        charts.map((chart) => h(chart, { title: '图表' })),
      ),
    {
      global: { config: { errorHandler } },
    },
  )
  // Loading all charts may take a while on a busy machine.
  await vi.dynamicImportSettled()
  await vi.waitFor(() => expect(page.findAll('section').length).toBeGreaterThanOrEqual(charts.length))
  await vi.waitFor(() => expect(page.findAll('[aria-busy=true]')).toEqual([]), { timeout: 20_000 })
  expect(errorHandler.mock.calls.map(([error]) => error)).toEqual([])
  expect(page.text()).not.toContain('加载失败')
  page.unmount()
}, 60_000)
