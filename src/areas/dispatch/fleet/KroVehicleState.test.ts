import { mount } from '@vue/test-utils'
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { nextTick } from 'vue'
import { useLocalServer } from '@devserver/testing'
import KroPullRefresh from '@/common/page/KroPullRefresh.vue'
import { useAppStore } from '@/store/modules/app'
import { beginSession } from '@/store/session/session'
import { signInAs, useTestStore } from '@/testing/testStore'
import { blockTaps } from '@/ui/blockTaps'
import KroVehicleState from './KroVehicleState.vue'
import TruckSearch from './TruckSearch.vue'

vi.mock('@/ui/blockTaps', { spy: true })
useTestStore()
const server = useLocalServer()
// Clears the trucks that an earlier test has loaded.
beforeEach(beginSession)

async function openBoard() {
  await signInAs('fleet', server)
  const page = mount(KroVehicleState, { attachTo: document.body })
  onTestFinished(() => page.unmount())
  const getCounts = () => {
    const titles = page.findAll('h2').map((title) => title.text())
    return titles.slice(0, 2).join(' ')
  }
  const working = server.world.cars.rows.find(({ state }) => state === 'scst_delivering')
  return { page, getCounts, isWorkingTruckShown: () => page.find(`#vehicle-state${working?.carID}`).exists() }
}

it.each([
  ['mixing lines', '/base/api/v1/rmcplants', /^排队 \d+ 就绪 \d+$/],
  ['queue', '/base/api/v1/mixing-truck-queue', /^排队 \d+ 就绪 –$/],
])('still shows the working trucks if the user may not read the %s', async (_, path, counts) => {
  server.fail({ path, status: 403, message: 'access denied' })
  const { page, getCounts, isWorkingTruckShown } = await openBoard()
  await expect.poll(getCounts).toMatch(counts)
  expect(isWorkingTruckShown()).toBe(true)
  // The trucks have been updated, so the refresh has succeeded.
  expect(await page.getComponent(KroPullRefresh).props('refresh')()).toBe(true)
})

it('shows the working trucks without waiting for a slow request for the queue', async () => {
  const slow = { path: '/base/api/v1/mixing-truck-queue', blocked: true }
  server.fail(slow)
  const { getCounts, isWorkingTruckShown } = await openBoard()
  await expect.poll(isWorkingTruckShown).toBe(true)
  expect(getCounts()).toBe('排队 – 就绪 –')
  vi.mocked(blockTaps).mockClear()
  slow.blocked = false
  await expect.poll(getCounts).toMatch(/^排队 \d+ 就绪 \d+$/)
  // The trucks have moved down, so a tap could hit the wrong one.
  expect(blockTaps).toHaveBeenCalledOnce()
})

it('finds a truck at the plant as soon as it has loaded, and does not report it as missing before', async () => {
  const slow = { path: '/base/api/v1/mixing-truck-queue', blocked: true }
  server.fail(slow)
  const scrollIntoView = vi.fn()
  Element.prototype.scrollIntoView = scrollIntoView
  const { page, isWorkingTruckShown } = await openBoard()
  await expect.poll(isWorkingTruckShown).toBe(true)
  const truck = server.world.cars.rows.find(({ state }) => state === 'scst_loading')
  page.getComponent(TruckSearch).vm.$emit('update:truck', truck)
  await nextTick()
  expect(useAppStore().getSnackBar.text).toBe('加载中......')
  slow.blocked = false
  await expect.poll(() => scrollIntoView.mock.contexts).toMatchObject([{ id: `vehicle-state${truck?.carID}` }])
})

it('does not scroll back to the found truck when the queue has loaded', async () => {
  const slow = { path: '/base/api/v1/mixing-truck-queue', blocked: true }
  server.fail(slow)
  const scrollIntoView = vi.fn()
  Element.prototype.scrollIntoView = scrollIntoView
  const { page, getCounts, isWorkingTruckShown } = await openBoard()
  await expect.poll(isWorkingTruckShown).toBe(true)
  const truck = server.world.cars.rows.find(({ state }) => state === 'scst_delivering')
  page.getComponent(TruckSearch).vm.$emit('update:truck', truck)
  await nextTick()
  expect(scrollIntoView).toHaveBeenCalledOnce()
  slow.blocked = false
  await expect.poll(getCounts).toMatch(/^排队 \d+ 就绪 \d+$/)
  expect(scrollIntoView).toHaveBeenCalledOnce()
})
