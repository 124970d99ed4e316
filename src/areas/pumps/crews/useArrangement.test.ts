import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { useAppStore } from '@/store/modules/app'
import { useOrderStore } from '@/store/modules/order'
import { signInAs, useShell } from '@/testing/shell'
import KroPumpTaskArrangeList from './KroPumpTaskArrangeList.vue'

const server = useLocalServer()
useShell()

it('sends no more requests after the session has expired, and keeps showing the reason', async () => {
  await signInAs('pump', server)
  const order = server.world.orders.rows.find(
    ({ state, prdTaskPumpDetail = [] }) => state === 'pts_opening' && prdTaskPumpDetail.length > 1,
  )
  if (!order) throw new Error('no order with two pumps')
  useOrderStore().setOrderOID(order)
  mount(KroPumpTaskArrangeList)
  const app = useAppStore()
  await expect.poll(() => app.getBottomBtn).toHaveLength(1)
  server.fail({
    path: '/ibase/api/v1/prd-task/pumps',
    message: 'account login from other device',
    status: 401,
    times: 1,
  })
  const saving: unknown = app.getBottomBtn[0]?.func?.(undefined)
  await Promise.resolve(saving).catch(() => undefined)
  expect(server.requests().filter(({ method }) => method !== 'GET')).toHaveLength(1)
  expect(app.getSnackBar.text).toBe('您的帐号已经在其他设备登录')
})
