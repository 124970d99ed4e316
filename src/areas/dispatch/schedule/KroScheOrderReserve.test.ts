import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { useAppStore } from '@/store/modules/app'
import { useOrderStore } from '@/store/modules/order'
import { Abandoned, leaveScreen } from '@/store/requests/context'
import { signInAs, useTestStore } from '@/testing/testStore'
import KroScheOrderReserve from './KroScheOrderReserve.vue'

useTestStore()
const server = useLocalServer({ now: '2024-05-20T14:30:00+08:00' })

it('tells the dispatcher that the plan was not sent if they leave while the contacts are loading', async () => {
  await signInAs('scheduler', server)
  const order = server.world.orders.rows.find(({ state }) => state === 'pts_arranging')
  if (!order) throw new Error('no order')
  const prdTaskMixer = server.world.mixingLines.rows.slice(0, 1).map(({ mixerID }) => ({ mixerID }))
  const prdTaskWorker = [{ memberUser: { name: '顾建华', mobileNo: '13800000000' } }]
  Object.assign(order, { pourWay: 'ptpw_self_dump', ecphScheduler: 35, prdTaskMixer, prdTaskWorker })
  useOrderStore().setOrderOID(order)
  const slowProject = { path: '/bills/api/v1/sal-contract/', blocked: true }
  server.fail(slowProject)
  const countProjectRequests = () => server.requests().filter(({ path }) => path.includes('/sal-contract/')).length

  const page = mount(KroScheOrderReserve, { shallow: true })
  await expect.poll(() => useAppStore().getBottomBtn).toHaveLength(1)
  const submission = Promise.resolve(useAppStore().getBottomBtn[0]?.func?.(undefined))
  await expect.poll(countProjectRequests).toBe(2)
  page.unmount()
  leaveScreen()
  slowProject.blocked = false
  await expect(submission).rejects.toThrow(Abandoned)
  expect(useAppStore().getSnackBar.text).toBe('您离开时订单还在核对，没有提交')
})
