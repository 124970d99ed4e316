import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import type { Waybill } from '@/store/records/waybill'
import { signInAs, useTestStore } from '@/testing/testStore'
import { useOrderTrucks } from './useOrderTrucks'

const server = useLocalServer()
useTestStore()

it('limits parallel position lookups for a large site, and starts no more after the user has left', async () => {
  await signInAs('customer', server)
  const blockedRequests = { path: '/', blocked: true }
  server.fail(blockedRequests)
  const waybills = Array.from({ length: 60 }, (_, index) => ({ carID: `truck ${index}` }) as Waybill)
  const home = effectScope()
  home.run(() =>
    useOrderTrucks(
      () => waybills,
      () => undefined,
      () => ({}),
    ),
  )
  const countRequests = () => server.requests().filter(({ path }) => path.includes('truck')).length
  await vi.waitFor(() => expect(countRequests()).toBeGreaterThan(0))
  await new Promise((resolve) => setTimeout(resolve, 50))
  const firstCount = countRequests()
  expect(firstCount).toBeLessThan(6)

  home.stop()
  blockedRequests.blocked = false
  await new Promise((resolve) => setTimeout(resolve, 100))
  // Lookups that have already started may still send their second request.
  expect(countRequests()).toBeLessThanOrEqual(2 * firstCount)
})
