import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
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
