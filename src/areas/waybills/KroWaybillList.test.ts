import { mount } from '@vue/test-utils'
import { expect, it, onTestFinished, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { registerEvents } from '@/flow/engine'
import { StepRegistry } from '@/flow/stepRegistry'
import { signInAs, useTestStore } from '@/testing/testStore'
import KroWaybillList from './KroWaybillList.vue'

const server = useLocalServer()
useTestStore()

it("shows only the waybills of the customer's project, even if they refresh the list before it has loaded", async () => {
  registerEvents(StepRegistry)
  await signInAs('customer', server)
  const slow = { path: '/bills/api/v1/construction-manager-contract', blocked: true }
  server.fail(slow)
  const page = mount(KroWaybillList)
  onTestFinished(() => page.unmount())
  await page.getComponent({ name: 'ListPage' }).props('list').refresh()

  slow.blocked = false
  const getFilters = () =>
    server.requests().flatMap(({ path, query }) => (path.includes('/prd-task-detail-customer/') ? [query.filter] : []))
  await vi.waitFor(() => expect(getFilters()).toMatchObject([{}, { contractID: expect.any(String) }]))
})
