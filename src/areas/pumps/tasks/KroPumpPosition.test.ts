import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { currentParams } from '@/app/routeParams'
import LiveMap from '@/common/map/LiveMap.vue'
import { useAppStore } from '@/store/modules/app'
import { signInAs, useTestStore } from '@/testing/testStore'
import KroPumpPosition from './KroPumpPosition.vue'

const server = useLocalServer()
useTestStore()

it('shows the position of a pump car, unless it is outside China', async () => {
  await signInAs('pump', server)
  const car = server.world.cars.rows.find(({ pumpType, lon }) => pumpType && lon)
  if (!car) throw new Error('no pump car has a position')
  currentParams.value = { pump: { pumpCar: { sid: car.carID, plateNumber: car.plateNumber } } }
  const getMessage = () => useAppStore().getSnackBar.text

  const inside = mount(KroPumpPosition, { shallow: true })
  await vi.waitFor(() => expect(inside.findComponent(LiveMap).props('trucks')).toHaveLength(1))

  Object.assign(car, { lon: 2.35, lat: 48.85 })
  const outside = mount(KroPumpPosition, { shallow: true })
  await vi.waitFor(() => expect(getMessage()).toBe('定位获取失败'))
  expect(outside.findComponent(LiveMap).props('trucks')).toEqual([])
})
