import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import LiveMap from '@/common/map/LiveMap.vue'
import type { Waybill } from '@/store/records/waybill'
import { signInAs, useTestStore } from '@/testing/testStore'
import KroCompMapDriverCar from './KroCompMapDriverCar.vue'

useTestStore()
const server = useLocalServer({ now: '2024-05-20T14:30:00+08:00' })

it('shows the route to the site after the device is back online', async () => {
  await signInAs('driver', server)
  const waybill = server.world.waybills.rows.find(({ state }) => state === 'ptds_delivering') as Waybill
  // Requests that read data are repeated once.
  const fault = { path: '/bills/api/v1/prd-task/', lost: true, times: 2 }
  server.fail(fault)
  const page = mount(KroCompMapDriverCar, { props: { waybill } })
  const getStops = () => page.getComponent(LiveMap).props('stops')
  await expect.poll(() => fault.times).toBe(0)
  expect(getStops()).toBeUndefined()
  await expect
    .poll(() => {
      window.dispatchEvent(new Event('online'))
      return getStops()
    })
    .toBeDefined()
  page.unmount()
})
