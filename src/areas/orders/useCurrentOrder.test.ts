import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { useOrderStore } from '@/store/modules/order'
import { useProjectStore } from '@/store/modules/project'
import { useRightStore } from '@/store/modules/right'
import type { Order } from '@/store/records/order'
import { signInAs, useTestStore } from '@/testing/testStore'
import { useCurrentOrder } from './useCurrentOrder'

useTestStore()
const server = useLocalServer()
const mayOrder = () => useRightStore().judgeHasRight('construction-login.add-order')

it("clears the current project and disables ordering if the customer does not manage the order's project", async () => {
  const { id } = await signInAs('customer', server)
  const projects = useProjectStore()
  const { data } = await projects.fetchCustomerManagerProject({ id })
  projects.setCurProjectInfo(data[0] ?? null)
  expect(mayOrder()).toBe(true)

  const isOfOtherProject = ({ contractID }: { contractID: string }) =>
    data.every((project) => project.contractID !== contractID)
  const order = server.world.orders.rows.find(isOfOtherProject) as Order
  server.fail({ path: '/bills/api/v1/sal-contract/', message: 'not found', times: 2 })
  useOrderStore().setOrderOID(order)
  const { record, loadProject } = setUpCurrentOrder()

  await vi.waitFor(() => expect(record.current).toBeDefined())
  expect(projects.getCurProjectInfo).toBeUndefined()
  expect(mayOrder()).toBe(false)
  await expect(loadProject(order)).rejects.toThrow()
  expect((await loadProject(order)).contractID).toBe(order.contractID)
  expect(projects.getCurProjectInfo?.contractID).toBe(order.contractID)
})

it('enables ordering for a managed project even if no other screen has loaded the projects', async () => {
  const { id } = await signInAs('customer', server)
  const isManaged = ({ contractID }: Order) =>
    server.world.projects.find(contractID)?.constructionManager.some(({ contactID }) => contactID === id)
  useOrderStore().setOrderOID(server.world.orders.rows.find(isManaged) as Order)
  setUpCurrentOrder()
  await vi.waitFor(() => expect([mayOrder(), useProjectStore().getCurProjectInfo]).toEqual([true, expect.anything()]))
})

function setUpCurrentOrder(): ReturnType<typeof useCurrentOrder> {
  let result: ReturnType<typeof useCurrentOrder> | undefined
  mount({ setup: () => void (result = useCurrentOrder()), render: () => null })
  if (!result) throw new Error('not set up')
  return result
}
