import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import type { CarState, MixerCar } from '@/store/records/car'
import type { Waybill } from '@/store/records/waybill'
import { signInAs, useTestStore } from '@/testing/testStore'
import { driverTrip } from './driverTrip'
import { canSeeWaybill, type DriverWork } from './driverWork'
import { fetchQueues, readyTrucks, trucksAt } from './queues'

const server = useLocalServer()
useTestStore()

it.each<[visibleFrom: string, state: CarState, produced: number, isVisible: boolean]>([
  ['创建', 'scst_queuing', 0, true],
  ['开始生产', 'scst_queuing', 0, false],
  ['开始生产', 'scst_loading', 0, true],
  ['首盘生产完成', 'scst_loading', 0, false],
  ['首盘生产完成', 'scst_loading', 1.5, true],
  ['开始运送', 'scst_loading', 9, false],
  ['开始运送', 'scst_delivering', 9, true],
  ['无此阶段', 'scst_queuing', 0, false],
  ['创建', 'scst_in', 0, false],
])(
  'decides whether the driver sees the waybill: visible from %s, truck state %s, %d m³ produced',
  (visibleFrom, state, concreteProductedVolume, isVisible) => {
    const work = { state, waybill: { concreteProductedVolume } as Waybill, isOnDuty: true, queues: {} }
    expect(canSeeWaybill(work, visibleFrom)).toBe(isVisible)
    expect(canSeeWaybill({ ...work, waybill: undefined } satisfies DriverWork, visibleFrom)).toBe(false)
  },
)

it('lists a truck with a waybill at its mixing line, and otherwise in the ready queue', () => {
  const trucks = ['1', '2', '3'].map((carID) => ({ carID, code: carID }) as MixerCar)
  const waybills = [
    { carID: '2', mixerID: 'a', state: 'ptds_producing' },
    { carID: 'gone', mixerID: 'a', state: 'ptds_waiting' },
    { carID: '1', mixerID: 'b', state: 'ptds_waiting' },
  ] as Waybill[]
  expect(trucksAt('a', waybills, trucks).map(({ code }) => code)).toEqual(['2'])
  const queue = ['3', '2', 'gone'].map((carID, index) => ({ carID, createTime: `${index}` }))
  expect(readyTrucks(queue, waybills, trucks)).toEqual([{ carID: '3', code: '3', standbyTime: '0' }])
})

it('counts the trucks at the site, but none at the same part of another project', async () => {
  await signInAs('driver', server)
  const { rows } = server.world.waybills
  for (const row of rows) row.constructionSite = '其他'
  const site = { contractID: 'garden', constructionSite: '基础', state: 'ptds_delaying' }
  const sites = [site, site, { ...site, contractID: 'school' }]
  sites.forEach((fields, index) => Object.assign(rows[index] ?? {}, fields))
  expect(await fetchQueues('scst_waiting', rows[0], (request) => request, {})).toEqual({ atSite: 2 })
})

it('shows the minutes until arrival, even if there are 0, and nothing if they are unknown', () => {
  const arrivalText = (estimatedArrivalTime?: number) => {
    // The truck may have left although the loaded waybill is still in production.
    const production = { state: 'ptds_producing', startProductionTime: '2020-05-01T01:00:00Z' }
    const waybill = { ...production, totalVolume: 9, taskDetailCompute: { estimatedArrivalTime } } as Waybill
    return driverTrip({ state: 'scst_delivering', waybill, isOnDuty: true, queues: {} }, true)?.fields.estimatedArrival
  }
  expect([arrivalText(12), arrivalText(0), arrivalText()]).toEqual(['12分钟内', '0分钟内', ''])
})
