import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import type { Order } from '@/store/records/order'
import { signInAs, useTestStore } from '@/testing/testStore'
import KroCompOrderSimpleInfo from './KroCompOrderSimpleInfo.vue'

useTestStore()
const server = useLocalServer({ now: '2024-05-20T14:30:00+08:00' })

it('shows the pouring method even if the sign-in has failed to load the names of the methods', async () => {
  await signInAs('scheduler', server)
  const orderInfo = server.world.orders.rows.find(({ pourWay }) => pourWay === 'ptpw_pumping')
  const summary = mount(KroCompOrderSimpleInfo, { props: { orderInfo } })
  await expect.poll(() => summary.text()).toContain('浇筑方式:泵送')
  summary.unmount()
})

it('shows the approved values only if they differ from the booked ones', async () => {
  await signInAs('scheduler', server)
  const order = server.world.orders.rows.find(({ state }) => state === 'pts_arranging')
  const [time, speed] = [{ begin: order?.estimatedTime, end: order?.etCustomerEnd }, order?.targetVolume]
  const approved = { etSalesmanBegin: time.begin, etSalesmanEnd: time.end, ecphSalesman: speed, ecaSalesman: 45 }
  const summary = mount(KroCompOrderSimpleInfo, {
    props: { orderInfo: { ...order, ...approved, estimatedVolume: 60 } as Order },
  })
  expect(summary.text()).toContain('预约供货方量:60方')
  expect(summary.text().match(/审核.+/)?.[0]).toBe('审核供货方量:45方')
  summary.unmount()
})
