import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { registerEvents } from '@/flow/engine'
import { StepRegistry } from '@/flow/stepRegistry'
import { signInAs, useTestStore } from '@/testing/testStore'
import { useDriverWork } from './useDriverWork'

useTestStore()
const server = useLocalServer()

it('shows the truck and its trip without waiting for a slow request for the order', async () => {
  registerEvents(StepRegistry)
  await signInAs('driver', server)
  const slow = { path: '/bills/api/v1/prd-task/', blocked: true }
  server.fail(slow)
  const works: ReturnType<typeof useDriverWork>[] = []
  const page = mount({ setup: () => void works.push(useDriverWork()), render: () => null })
  const getWork = () => works[0]?.shown.value
  await expect.poll(getWork).toMatchObject({ state: 'scst_delivering', waybill: { state: 'ptds_delivering' } })
  expect(getWork()?.order).toBeUndefined()
  slow.blocked = false
  await expect.poll(() => getWork()?.order).toBeDefined()
  page.unmount()
})
