import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { signInAs, useTestStore } from '@/testing/testStore'
import KroPatrolMyTask from './KroPatrolMyTask.vue'

useTestStore()
const server = useLocalServer()

it('shows the tasks while the patrols fail to load, and loads the patrols when back online', async () => {
  await signInAs('equipment', server)
  // Requests that read data are repeated once.
  server.fail({ path: '/warehouse/api/v1/eqm/inspection-list', lost: true, times: 2 })
  const page = mount(KroPatrolMyTask)
  await expect.poll(() => page.text()).toContain('1#搅拌主机点检')
  expect(page.text()).not.toContain('搅拌楼日常巡检')
  expect(page.text()).toContain('我的巡检项目：–')
  window.dispatchEvent(new Event('online'))
  await expect.poll(() => page.text()).toContain('搅拌楼日常巡检')
  page.unmount()
})
