import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { useOrderStore } from '@/store/modules/order'
import { useProjectStore } from '@/store/modules/project'
import { useRightStore } from '@/store/modules/right'
import type { Order } from '@/store/records/order'
import { signInAs, useShell } from '@/testing/shell'
import { useCurrentOrder } from './useCurrentOrder'

useShell()
const server = useLocalServer()

it("clears a current project that is not the order's own, and with it the right to order", async () => {
  const { id } = await signInAs('customer', server)
  const projects = useProjectStore()
  const { data } = await projects.fetchCustomerManagerProject({ id })
  projects.setCurProjectInfo(data[0] ?? null)
  const mayOrder = () => useRightStore().judgeHasRight('construction-login.add-order')
  expect(mayOrder()).toBe(true)

  const isForeign = ({ contractID }: { contractID: string }) => data.every((own) => own.contractID !== contractID)
  const order = server.world.orders.rows.find(isForeign) as Order
  server.fail({ path: '/bills/api/v1/sal-contract/', message: 'not found', times: 2 })
  useOrderStore().setOrderOID(order)
  const { record, projectOf } = open()

  await vi.waitFor(() => expect(record.held).toBeDefined())
  expect(projects.getCurProjectInfo).toBeUndefined()
  expect(mayOrder()).toBe(false)
  await expect(projectOf(order)).rejects.toThrow()
  expect((await projectOf(order)).contractID).toBe(order.contractID)
  expect(projects.getCurProjectInfo?.contractID).toBe(order.contractID)
})

function open(): ReturnType<typeof useCurrentOrder> {
  let made: ReturnType<typeof useCurrentOrder> | undefined
  mount({ setup: () => void (made = useCurrentOrder()), render: () => null })
  if (!made) throw new Error('not set up')
  return made
}
