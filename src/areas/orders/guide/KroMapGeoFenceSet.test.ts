import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { h, reactive } from 'vue'
import { useLocalServer } from '@devserver/testing'
import { useProjectStore } from '@/store/modules/project'
import type { GeoFence } from '@/store/records/project'
import { signInAs, useShell } from '@/testing/shell'
import DeliveryFields from './DeliveryFields.vue'
import KroMapGeoFenceSet from './KroMapGeoFenceSet.vue'
import { useOrderGuide } from './useOrderGuide'

enableAutoUnmount(afterEach)
const server = useLocalServer()
useShell()

const tap = (title: string) =>
  [...document.querySelectorAll('button')]
    .filter((button) => button.textContent.trim() === title)
    .at(-1)
    ?.click()

type Fence = Required<GeoFence>

async function open(center: Fence['center']) {
  await signInAs('customer', server)
  const state = reactive({
    modelValue: { type: 'circle', radius: 300, center } as Fence,
    'onUpdate:modelValue': (fence: Fence) => (state.modelValue = fence),
    onConfirm: vi.fn(),
    onClose: vi.fn(),
  })
  mount({ render: () => h(KroMapGeoFenceSet, { ...state }) }, { attachTo: document.body })
  await vi.waitFor(() => expect(document.querySelector('.leaflet-container')).not.toBeNull())
  await flushPromises()
  return state
}

it("keeps the site's location if the plant fails to load, until the user clears it", async () => {
  server.fail({ path: '/user/api/v1/tenant-info-by-token', message: 'not found' })
  const state = await open([120.2436, 30.1668])
  tap('确定')
  await vi.waitFor(() => expect(state.onClose).toHaveBeenCalled())
  expect(state.modelValue).toEqual({ type: 'circle', radius: 300, center: [120.2436, 30.1668] })
  expect(state.onConfirm).toHaveBeenCalledWith('浙江省萧山区附近')

  tap('清除')
  tap('确定')
  await vi.waitFor(() => expect(state.modelValue.center).toEqual([]))
  expect(state.onConfirm).toHaveBeenLastCalledWith('')
})

it('asks for confirmation if the site has the same location as the plant', async () => {
  const { geoFence } = server.world.tenants.rows.find(({ geoFence }) => geoFence) ?? {}
  const state = await open(geoFence?.center ?? [])
  tap('确定')
  await vi.waitFor(() => expect(document.body.textContent).toContain('工地和商砼的位置相同，确认保存?'))
  tap('否')
  await flushPromises()
  expect(state.onClose).not.toHaveBeenCalled()
  tap('确定')
  await flushPromises()
  tap('是')
  await vi.waitFor(() => expect(state.onClose).toHaveBeenCalled())
})

it("suggests the project's location until the user has cleared it", async () => {
  await signInAs('customer', server)
  useProjectStore().setCurProjectInfo(server.world.projects.rows[0] ?? null)
  const lastStep = { setup: () => ((useOrderGuide().step = 3), () => h(DeliveryFields)) }
  const fields = mount(lastStep, { attachTo: document.body })
  const sites = () => document.querySelectorAll('[title="工地"]').length
  const openMap = async () => {
    await fields.get('.dialog-field').trigger('click')
    await vi.waitFor(() => expect(document.querySelector('[title="厂商"]')).not.toBeNull())
    await flushPromises()
  }
  await openMap()
  expect(sites()).toBe(1)
  tap('清除')
  tap('确定')
  await vi.waitFor(() => expect(document.querySelector('.site-fence-dialog')).toBeNull())
  await openMap()
  expect(sites()).toBe(0)
})
