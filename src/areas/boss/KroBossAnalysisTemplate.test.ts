import { flushPromises, mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { currentParams } from '@/app/routeParams'
import { signInAs, useTestStore } from '@/testing/testStore'
import KroBossAnalysisTemplate from './KroBossAnalysisTemplate.vue'

useTestStore()
const server = useLocalServer()

test('shows no analysis and sends no requests without the right to see it', async () => {
  await signInAs('noRights', server)
  currentParams.value = { pageName: 'riskAnalysis' }
  const page = mount(KroBossAnalysisTemplate)
  await flushPromises()
  expect(page.text()).toBe('没有权限')
  expect(server.requests()).toEqual([])
  page.unmount()
})
