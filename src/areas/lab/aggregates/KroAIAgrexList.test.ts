import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { signInAs, useTestStore } from '@/testing/testStore'
import KroAIAgrexList from './KroAIAgrexList.vue'

useTestStore()
const server = useLocalServer()

it('offers the stone types as filter options after the device is back online', async () => {
  await signInAs('zel', server)
  // Requests that read data are repeated once.
  server.fail({ path: '/learn/api/v1/learning/pic/screen', lost: true, times: 2 })
  const page = mount(KroAIAgrexList)
  const countStoneTypes = () => page.getComponent({ name: 'ListPage' }).props('filters')[0].options.length
  await expect.poll(() => server.requests().filter(({ path }) => path.endsWith('/screen')).length).toBe(2)
  expect(countStoneTypes()).toBe(1)
  await expect
    .poll(() => {
      window.dispatchEvent(new Event('online'))
      return countStoneTypes()
    })
    .toBeGreaterThan(1)
  page.unmount()
})
