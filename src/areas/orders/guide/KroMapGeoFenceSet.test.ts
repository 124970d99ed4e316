import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, it, onTestFinished, vi } from 'vitest'
import { h, reactive } from 'vue'
import { useLocalServer } from '@devserver/testing'
import { importMaps, type WebMap } from '@/platform/map'
import { useAppStore } from '@/store/modules/app'
import { useProjectStore } from '@/store/modules/project'
import type { GeoFence } from '@/store/records/project'
import { signInAs, useTestStore } from '@/testing/testStore'
import DeliveryFields from './DeliveryFields.vue'
import KroMapGeoFenceSet from './KroMapGeoFenceSet.vue'
import { useOrderGuide } from './useOrderGuide'

vi.mock('@/platform/map', { spy: true })
enableAutoUnmount(afterEach)
const server = useLocalServer()
useTestStore()

const tap = (title: string) =>
  [...document.querySelectorAll('button')]
    .filter((button) => button.textContent.trim() === title)
    .at(-1)
    ?.click()

/** Types into the search field of the map. */
function type(text: string) {
  const field = document.querySelector<HTMLTextAreaElement>('.site-fence-dialog textarea')
  if (field) field.value = text
  field?.dispatchEvent(new Event('input'))
}

/** Replaces some searches of the next map that opens. */
async function mockSearches(searches: Partial<WebMap>) {
  const createMap = await importMaps()
  vi.mocked(importMaps).mockResolvedValueOnce(async (...options) => ({ ...(await createMap(...options)), ...searches }))
}

function respondAfter<T>(time: number, response: T): Promise<T> {
  return new Promise((resolve) => setTimeout(resolve, time, response))
}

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
  expect(await state.onConfirm.mock.lastCall?.[0]).toBe('浙江省萧山区附近')

  tap('清除')
  tap('确定')
  await vi.waitFor(() => expect(state.modelValue.center).toEqual([]))
  expect(await state.onConfirm.mock.lastCall?.[0]).toBe('')
})

it('tells the user if a search gets no response, and still shows the places if they arrive late', async () => {
  const suggestPlaces = vi.fn<WebMap['suggestPlaces']>()
  const findPlaces = vi.fn<WebMap['findPlaces']>()
  await mockSearches({ suggestPlaces, findPlaces })
  await open([])
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const message = () => useAppStore().snackbar.visible && useAppStore().snackbar.text
  const places = () => [...document.querySelectorAll('li')].map((place) => place.textContent.trim())

  suggestPlaces.mockImplementation(async (name) => respondAfter(12_000, [{ name, address: '杭州市' }]))
  type('湖')
  await vi.advanceTimersByTimeAsync(5000)
  type('湖滨')
  await vi.advanceTimersByTimeAsync(9000)
  expect(places()).toEqual([])
  expect(message()).toBe(false)
  await vi.advanceTimersByTimeAsync(1000)
  expect(message()).toBe('查询信息失败')
  await vi.advanceTimersByTimeAsync(2000)
  expect(places()).toEqual(['湖滨 杭州市'])

  findPlaces.mockResolvedValueOnce([])
  tap('湖滨 杭州市')
  await flushPromises()
  expect(message()).toBe('没有找到该地点')
  findPlaces.mockReturnValueOnce(respondAfter(12_000, [{ name: '湖滨', address: '东门', position: [120.2, 30.2] }]))
  tap('湖滨 杭州市')
  await vi.advanceTimersByTimeAsync(10_000)
  expect(message()).toBe('查询信息失败')
  await vi.advanceTimersByTimeAsync(2000)
  expect(places()).toEqual(['湖滨 东门'])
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

/** Shows the fields of the guide's last step, with the map open. */
async function openDeliveryFields() {
  await signInAs('customer', server)
  useProjectStore().setCurProjectInfo(server.world.projects.rows[0] ?? null)
  const lastStep = { setup: () => ((useOrderGuide().step = 3), () => h(DeliveryFields)) }
  const fields = mount(lastStep, { attachTo: document.body })
  const openMap = async () => {
    await fields.get('.dialog-field').trigger('click')
    await vi.waitFor(() => expect(document.querySelector('[title="厂商"]')).not.toBeNull())
    await flushPromises()
  }
  await openMap()
  return { openMap, address: fields.get('textarea') }
}

it("suggests the project's location until the user has cleared it", async () => {
  const { openMap } = await openDeliveryFields()
  const sites = () => document.querySelectorAll('[title="工地"]').length
  expect(sites()).toBe(1)
  tap('清除')
  tap('确定')
  await vi.waitFor(() => expect(document.querySelector('.site-fence-dialog')).toBeNull())
  await openMap()
  expect(sites()).toBe(0)
})

it('closes after waiting ten seconds for the address, and fills in an address that arrives later', async () => {
  await mockSearches({ addressOf: async () => respondAfter(12_000, '市心中路1号') })
  const { address } = await openDeliveryFields()
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  tap('确定')
  await vi.advanceTimersByTimeAsync(10_000)
  expect(document.querySelector('.site-fence-dialog')).toBeNull()
  expect(address.element.value).toBe('')
  await vi.advanceTimersByTimeAsync(2000)
  expect(address.element.value).toBe('市心中路1号')
})

it('replaces the address of the previous location, but not one that the user has typed', async () => {
  const { openMap, address } = await openDeliveryFields()
  const confirm = async () => {
    tap('确定')
    await vi.waitFor(() => expect(document.querySelector('.site-fence-dialog')).toBeNull())
    await flushPromises()
  }
  const moveTo = async (place: string) => {
    await openMap()
    type(place)
    await vi.waitFor(() => expect(document.querySelector('li')).not.toBeNull())
    document.querySelector<HTMLElement>('li button')?.click()
    await confirm()
  }
  await confirm()
  const firstAddress = address.element.value
  await moveTo('宁波')
  const secondAddress = address.element.value
  expect(secondAddress).toMatch(/附近$/)
  expect(secondAddress).not.toBe(firstAddress)

  await address.setValue('北门')
  await moveTo('上海')
  expect(address.element.value).toBe('北门')
  expect(useAppStore().getSnackBar.text).toBe('坐标位置已变更，请核对交货地点')
})
