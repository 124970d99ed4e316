import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import type { Waybill } from '@/store/records/waybill'
import { signInAs, useShell } from '@/testing/shell'
import { useOrderTrucks } from './useOrderTrucks'

const server = useLocalServer()
useShell()

it('limits parallel position requests for a large site, and sends no more after the user has left', async () => {
  await signInAs('customer', server)
  const slowLine = { path: '/', held: true }
  server.fail(slowLine)
  const waybills = Array.from({ length: 60 }, (_, at) => ({ carID: `truck ${at}` }) as Waybill)
  const home = effectScope()
  home.run(() =>
    useOrderTrucks(
      () => waybills,
      () => undefined,
      () => ({}),
    ),
  )
  const asked = () => server.requests().filter(({ path }) => path.includes('truck')).length
  await vi.waitFor(() => expect(asked()).toBeGreaterThan(0))
  await new Promise((pass) => setTimeout(pass, 50))
  const first = asked()
  expect(first).toBeLessThan(6)

  home.stop()
  slowLine.held = false
  await new Promise((pass) => setTimeout(pass, 100))
  expect(asked()).toBeLessThanOrEqual(2 * first)
})
