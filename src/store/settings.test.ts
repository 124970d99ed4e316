import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { signInAs, useShell } from '@/testing/shell'
import { fetchSettings } from './settings'

const server = useLocalServer()
useShell()

it('takes what the tenant has set and the defaults for the rest', async () => {
  await signInAs('scheduler', server)
  server.world.configs.add({ code: 'order', key: 'order-required-prop', value: 'contactName' })
  const defaults = { 'default-slump': 120, 'order-required-prop': ['contactName', 'contactMobileNo'], unheardOf: false }
  const read = () => fetchSettings(['order'], defaults)
  expect(await read()).toEqual({ ...defaults, 'default-slump': 160 })

  server.fail({ path: '/user/api/v1/config', lost: true })
  expect(await read()).toEqual(defaults)
})
