import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import KroPullRefresh from '@/common/page/KroPullRefresh.vue'
import { beginSession } from '@/store/session/session'
import { signInAs, useTestStore } from '@/testing/testStore'
import KroVehicleState from './KroVehicleState.vue'

useTestStore()
const server = useLocalServer()

it.each([
  ['mixing lines', '/base/api/v1/rmcplants', /^排队 \d+ 就绪 \d+$/],
  ['queue', '/base/api/v1/mixing-truck-queue', /^排队 \d+ 就绪 –$/],
])('still shows the working trucks if the user may not read the %s', async (_, path, counts) => {
  // Clears the trucks that an earlier test has loaded.
  beginSession()
  server.fail({ path, status: 403, message: 'access denied' })
  await signInAs('fleet', server)
  const page = mount(KroVehicleState)
  const titles = () => page.findAll('h2').map((title) => title.text())
  await expect.poll(() => titles().slice(0, 2).join(' ')).toMatch(counts)
  const working = server.world.cars.rows.find(({ state }) => state === 'scst_delivering')
  expect(page.find(`#vehicle-state${working?.carID}`).exists()).toBe(true)
  // The trucks have been updated, so the refresh has succeeded.
  expect(await page.getComponent(KroPullRefresh).props('refresh')()).toBe(true)
  page.unmount()
})
