import { expect, it } from 'vitest'
import type { Order } from '@/store/records/order'
import { readinessOf, siteAmounts } from './readiness'

const person = { name: '顾建华' }
const time = '2024-05-20T08:05:00+08:00'
const pump = (pumpSid: string, type: string) => ({
  sid: pumpSid,
  pumpSid,
  type,
  pumpCar: { sid: pumpSid, code: pumpSid },
})
const order = {
  prdTaskCheckStatus: [
    { type: 'ptcdt_construction', state: 'ptcds_confirmed' },
    { type: 'ptcdt_pump', state: 'ptcds_rejected' },
    { type: 'ptcdt_pipe', state: '' },
  ],
  prdTaskCheckDetail: [
    {
      type: 'ptcdt_construction',
      state: 'ptcds_confirmed',
      checkTime: time,
      checkerUser: person,
      params: '{"stageConstructionCubic":30,"estimatedConstructionSpeed":"40"}',
    },
    { type: 'ptcdt_pump', state: 'ptcds_confirmed', pumpSid: 'B01', checkTime: time, checkerUser: person },
  ],
  prdTaskPumpDetail: [pump('B01', 'ptpt_fixed'), pump('B02', 'ptpt_car'), pump('S01', 'ptpt_selfcar')],
} as unknown as Order

it('shows who has confirmed the site, the pumps and the pipes, and which confirmations are missing', () => {
  expect(
    readinessOf(order).map(({ title, checked, lines }) => [title, checked, ...lines.map(({ text }) => text)]),
  ).toEqual([
    ['工地就绪', true, '05-20 08:05 顾建华已确认'],
    ['泵车未就位', true, 'B01 05-20 08:05 顾建华已确认', 'B02未确认'],
    ['接管未完成', false, 'B01未确认'],
  ])
  expect(readinessOf({} as Order)).toEqual([])
})

it('uses the volume and speed that the site has requested, unless their JSON is invalid', () => {
  expect(siteAmounts(order)).toEqual({ reportCa: 30, scheduledEcph: 40 })
  const [site, ...others] = order.prdTaskCheckDetail ?? []
  const invalidOrder = { ...order, prdTaskCheckDetail: [{ ...site, params: '{"stage' }, ...others] } as Order
  expect(siteAmounts(invalidOrder)).toEqual({})
})
