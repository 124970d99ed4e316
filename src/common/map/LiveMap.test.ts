import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { useTestStore } from '@/testing/testStore'
import type { Point } from '@/util/coordinates'
import LiveMap from './LiveMap.vue'

enableAutoUnmount(afterEach)
useTestStore()

it.each([true, false])('keeps a moving truck in view only if keepInView is set (%s)', async (keepInView) => {
  vi.spyOn(HTMLElement.prototype, 'clientWidth', 'get').mockReturnValue(320)
  vi.spyOn(HTMLElement.prototype, 'clientHeight', 'get').mockReturnValue(200)
  const trucksAt = (position: Point) => [{ id: 'truck', icon: 'mixer', position } as const]
  const plant = { position: [120.2, 30.2] as Point }
  const map = mount(LiveMap, { props: { plant, keepInView, trucks: trucksAt([120.25, 30.2]) } })
  await vi.waitFor(() => expect(map.findAll('[title=厂商]')).toHaveLength(1))
  await flushPromises()
  await map.setProps({ trucks: trucksAt([120.7, 30.2]) })
  await flushPromises()
  const truck = map.get('[title=车辆]').element.closest<HTMLElement>('.leaflet-marker-icon')
  expect(parseFloat(truck?.style.left ?? '') < 320).toBe(keepInView)
})
