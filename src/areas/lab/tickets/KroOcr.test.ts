import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { usePhone } from '@/testing/phone'
import { signInAs, useTestStore } from '@/testing/testStore'
import KroOcr from './KroOcr.vue'

useTestStore()
const server = useLocalServer()

it('does not start the camera after the driver has left the page', async () => {
  await signInAs('materialDriver', server)
  const { cameraPreview } = usePhone()
  const start = vi.spyOn(cameraPreview, 'start')
  const page = mount(KroOcr)
  vi.spyOn(cameraPreview, 'stop').mockImplementationOnce(async () => page.unmount())
  await flushPromises()
  expect(start).not.toHaveBeenCalled()
})
