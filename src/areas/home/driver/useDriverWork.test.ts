import { mount } from '@vue/test-utils'
import { beforeEach, expect, it, onTestFinished } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { registerEvents } from '@/flow/engine'
import { StepRegistry } from '@/flow/stepRegistry'
import { beginSession } from '@/store/session/session'
import { signInAs, useTestStore } from '@/testing/testStore'
import { useDriverWork } from './useDriverWork'

useTestStore()
const server = useLocalServer()

let driverID: string
beforeEach(async () => {
  // Clears the work that an earlier test has loaded.
  beginSession()
  registerEvents(StepRegistry)
  driverID = (await signInAs('driver', server)).id
})

function openWork() {
  const works: ReturnType<typeof useDriverWork>[] = []
  const page = mount({ setup: () => void works.push(useDriverWork()), render: () => null })
  onTestFinished(() => page.unmount())
  return { getWork: () => works[0]?.shown.value, loadMissingOrder: () => works[0]?.loadMissingOrder() }
}

it('shows the truck and its trip without waiting for a slow request for the order', async () => {
  const slow = { path: '/bills/api/v1/prd-task/', blocked: true }
  server.fail(slow)
  const { getWork } = openWork()
  await expect.poll(getWork).toMatchObject({ state: 'scst_delivering', waybill: { state: 'ptds_delivering' } })
  expect(getWork()?.order).toBeUndefined()
  slow.blocked = false
  await expect.poll(() => getWork()?.order).toBeDefined()
})

it('loads the order again when it is needed, if it has failed to load while other requests are still running', async () => {
  const truck = server.world.cars.rows.find((car) => car.driverID === driverID)
  if (!truck) throw new Error('the driver has no truck')
  truck.state = 'scst_waiting'
  const slowQueue = { path: '/bills/api/v1/prd-task-detail', blocked: true }
  const failedOrder = { path: '/bills/api/v1/prd-task/', status: 500, message: 'out of order', times: 1 }
  for (const fault of [slowQueue, failedOrder]) server.fail(fault)
  const { getWork, loadMissingOrder } = openWork()
  await expect.poll(() => failedOrder.times).toBe(0)

  const loading = loadMissingOrder()
  slowQueue.blocked = false
  await loading
  expect(getWork()?.order).toBeDefined()
})
