import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { signInAs, useTestStore } from '@/testing/testStore'
import { fetchSettings } from './tenantSettings'

const server = useLocalServer()
useTestStore()

it('converts settings to the right type, replaces missing or invalid ones, and rejects if loading fails', async () => {
  await signInAs('scheduler', server)
  server.world.configs.add({ code: 'order', key: 'order-required-prop', value: 'contactName' })
  const defaults = {
    'default-slump': 120,
    'order-required-prop': ['contactName', 'contactMobileNo'],
    unknownSetting: false,
  }
  const read = () => fetchSettings(['order'], defaults)
  expect(await read()).toEqual({ ...defaults, 'default-slump': 160 })
  for (const [index, value] of [1, '1', true, 0, '0', false].entries()) {
    server.world.configs.add({ code: 'app', key: `switch ${index}`, value })
  }
  const switches = Object.fromEntries(Array.from({ length: 6 }, (_, index) => [`switch ${index}`, index > 2]))
  expect(Object.values(await fetchSettings(['app'], switches))).toEqual([true, true, true, false, false, false])

  server.fail({ path: '/user/api/v1/config', message: 'out of order', times: 1 })
  await expect(read()).rejects.toThrow()
  server.fail({ path: '/user/api/v1/config', lost: true })
  await expect(read()).rejects.toThrow('Network Error')
})
