import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { pathOf } from '@devserver/app'
import { useLocalServer } from '@devserver/testing'
import { trackChange } from '@/store/requests/inFlight'
import { signInAs, useTestStore } from '@/testing/testStore'
import KroMyCars from './KroMyCars.vue'

const server = useLocalServer()
useTestStore()

it('shows the new state of a truck if a change ends after the first of the two lists has loaded', async () => {
  const { id } = await signInAs('driver', server)
  const truck = server.world.cars.rows.find(({ driverIDs }) => driverIDs.split(',').includes(id))
  if (!truck) throw new Error('the driver has no truck')
  Object.assign(truck, { state: 'scst_in' })
  const wait = { path: pathOf('CAR_URL'), blocked: true, triggered: false, times: 1 }
  server.fail(wait)
  const page = mount(KroMyCars)
  await expect.poll(() => wait.triggered).toBe(true)
  Object.assign(truck, { state: 'scst_maintenance' })
  trackChange(Promise.resolve())
  wait.blocked = false
  await expect.poll(() => page.text()).toContain('维修中')
  page.unmount()
})
