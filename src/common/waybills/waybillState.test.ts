import { expect, it, vi } from 'vitest'
import { funcCarColor } from '../trucks/carColor'
import type { WaybillInfo } from '@/store/records/waybill'
import { relevantTime, funcGetTimeByState, funcWaybillColor, getWaybillStateDispName } from './waybillState'

const NOW = 1_600_000_000
const positionFrom = (secondsAgo: number) => ({ dateTime: NOW - secondsAgo })

it('colors trucks and waybills by warnings first, then by state', () => {
  vi.useFakeTimers({ now: NOW * 1000 })
  try {
    expect([
      funcWaybillColor(0.5, 'ptds_completed', undefined, undefined),
      funcWaybillColor(0, 'ptds_delivering', undefined, positionFrom(600)),
      funcWaybillColor(0, 'ptds_delivering', undefined, positionFrom(601)),
      funcWaybillColor(undefined, 'ptds_returning', undefined, positionFrom(0)),
      funcWaybillColor(undefined, 'ptds_returning', undefined, undefined),
      funcWaybillColor(0, 'ptds_waiting', undefined, undefined),
      funcWaybillColor(0, 'ptds_completed', undefined, undefined),
    ]).toEqual(['#ff3300', '#595959', '#ff9300', '#8c8c8c', '#ff9300', '#1890ff', '#8c8c8c'])
    expect([
      funcCarColor(0, 'scst_suspended', undefined, undefined),
      funcCarColor(0, 'scst_suspended', [NOW - 60, NOW + 1], undefined),
      funcCarColor(0, 'scst_suspended', [NOW - 60, NOW - 1], positionFrom(0)),
      funcCarColor(0, 'scst_in', undefined, undefined),
    ]).toEqual(['#ff9300', '#8c8c8c', '#ff9300', '#8c8c8c'])
  } finally {
    vi.useRealTimers()
  }
})

const times = {
  createTime: '2020-05-01T08:00:00+08:00',
  endProductionTime: '2020-05-01T09:00:00+08:00',
  backTime: '2020-05-01T11:00:00+08:00',
}

it.each<[Partial<WaybillInfo>, [string, unknown]]>([
  [{ state: 'ptds_waiting' }, ['2020-05-01 08:00', null]],
  [{ state: 'ptds_delivering', taskDetailCompute: { estimatedArrivalTime: 25 } }, ['2020-05-01 09:00', 25]],
  [{ state: 'ptds_delivering', taskDetailCompute: { estimatedArrivalTime: '12' } }, ['2020-05-01 09:00', '12']],
  [
    { state: 'ptds_delivering', taskDetailCompute: { estimatedArrivalTime: '2020-05-01T01:30:00Z' } },
    ['2020-05-01 09:00', '2020-05-01 09:30'],
  ],
  [{ state: 'ptds_delivering' }, ['2020-05-01 09:00', null]],
  [{ state: 'ptds_completed' }, ['2020-05-01 09:00', '2020-05-01 11:00']],
  [{ state: '' }, ['', null]],
])('returns the relevant times for a waybill: %j', (waybill, expected) => {
  expect(funcGetTimeByState({ taskDetailID: 'w', state: '', ...times, ...waybill })).toEqual(expected)
})

it('tells customers, but no other role, whether the full volume was signed for', () => {
  const names = (role: 'customer' | 'scheduler') =>
    (['ptds_completed', 'ptds_returning', 'ptds_unloading'] as const).map((state, index) =>
      getWaybillStateDispName({ taskDetailID: 'w', state, totalVolume: 10, signVolume: index ? 10 : 9.5 }, role),
    )
  expect(names('customer')).toEqual(['异常签收', '已签收', '施工中'])
  expect(names('scheduler')).toEqual(['已完成', '回程中', '施工中'])
})

it('returns the minutes until the arrival, also with decimals, and accepts unknown states', () => {
  const timeLeft = (estimatedArrivalTime: number | string) =>
    relevantTime({ taskDetailID: 'w', state: 'ptds_delivering', taskDetailCompute: { estimatedArrivalTime } })
  expect([timeLeft(12.34), timeLeft('12.34')]).toEqual(Array(2).fill({ text: '12.34分钟', minutes: 12.34 }))
  expect(timeLeft('2020-05-01T01:30:00Z')).toEqual({ text: '2020-05-01 09:30' })
  const unknown = { taskDetailID: 'w', state: 'ptds_new' } as unknown as WaybillInfo
  expect([getWaybillStateDispName(unknown, 'driver'), relevantTime(unknown)]).toEqual(['其他', { text: '' }])
})
