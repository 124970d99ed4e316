import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { useOrderStore } from '@/store/modules/order'
import { signInAs, useTestStore } from '@/testing/testStore'
import KroReportStageCubic from './reports/KroReportStageCubic.vue'

useTestStore()
const server = useLocalServer({ now: '2024-05-20T14:30:00+08:00' })

it('a form shows the pouring method even if the sign-in has failed to load the names of the methods', async () => {
  await signInAs('customer', server)
  const order = server.world.orders.rows.find(
    ({ pourWay, state }) => pourWay === 'ptpw_pumping' && state === 'pts_signing',
  )
  if (!order) throw new Error('no order')
  useOrderStore().setOrderOID(order)
  const form = mount(KroReportStageCubic)
  await expect.poll(() => form.text()).toContain('浇筑方式:泵送')
  form.unmount()
})
