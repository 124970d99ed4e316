import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it } from 'vitest'
import type { Waybill } from '../records/waybill'
import { useWaybillStore } from './waybill'

beforeEach(() => setActivePinia(createPinia()))

const waybill = (taskDetailID: string, more: Partial<Waybill> = {}) => ({
  data: { taskDetailID, state: 'ptds_unloading', ...more } as Waybill,
})

it('keeps no data of the previous waybill when another one is opened', () => {
  const store = useWaybillStore()
  store.setWaybillInfo(waybill('a', { returnReason: '堵管', driverName: '李大勇' }))
  store.updateWaybillInfo({ value: waybill('a', { signVolume: 9 }).data })
  store.updateWaybillInfo({ value: { surplusVolume: 1 } })
  expect(store.getWaybillInfo).toMatchObject({ returnReason: '堵管', signVolume: 9, surplusVolume: 1 })

  store.setWaybillInfo(waybill('b', { driverName: '王五' }))
  expect(store.getWaybillInfo).toEqual({ taskDetailID: 'b', state: 'ptds_unloading', driverName: '王五' })
})

it('opening a waybill also updates it in the list', () => {
  const store = useWaybillStore()
  store.setWaybills({ value: { data: [waybill('a').data, waybill('b').data], total: 2 } })
  store.setWaybillInfo(waybill('b', { state: 'ptds_returning' }))
  expect(store.getAllWaybill.map(({ state }) => state)).toEqual(['ptds_unloading', 'ptds_returning'])
})
