import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { useAppStore } from '@/store/modules/app'
import { useOrderStore } from '@/store/modules/order'
import { signInAs, useTestStore } from '@/testing/testStore'
import SupplyReport from './SupplyReport.vue'

const server = useLocalServer({ now: '2024-05-20T14:30:00+08:00' })
useTestStore()

it('does not reduce the volume below what the plant has sent while the form was open', async () => {
  await signInAs('customer', server)
  const order = server.world.orders.rows.find(({ state }) => state === 'pts_opening')
  if (!order) throw new Error('no order is being supplied')
  Object.assign(order, { reportCa: 100, deliverCa: 40 })
  useOrderStore().setOrderOID(order)
  const page = mount(SupplyReport, { props: { kind: 'amount' } })
  await expect.poll(() => page.find('input').exists()).toBe(true)
  await page.get('input').setValue('-59')

  order.deliverCa = 50
  await useAppStore()
    .getBottomBtn.find(({ title }) => title === '提交回报申请')
    ?.func?.(undefined)
  await flushPromises()
  expect(page.text()).toContain('方量追加(减)不能小于-49方')
  expect(server.requests().filter(({ method }) => method !== 'GET')).toEqual([])
  page.unmount()
})
