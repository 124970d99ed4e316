import { expect, it } from 'vitest'
import type { Order } from '@/store/records/order'
import { arrangeBody, mustPlanPumpsAgain, openingBody, reserveBody, type OpeningPlan } from './orderBodies'

const order = {
  taskID: 'o1',
  pourWay: 'ptpw_pumping',
  arrangeTime: '2024-05-20T06:00:00+08:00',
  ecaScheduler: 99.5,
  prdTaskPump: [{ type: 'ptpt_car', quantity: 1 }],
} as Order

it('sends integer volumes and the local time with its UTC offset when an order is arranged', () => {
  const form = { bookDate: '2024-05-20', bookTime: '11:00', scheduledCa: 118.8, scheduledEcph: 35, rmcplants: ['m1'] }
  expect(arrangeBody({ ...form, remark: '' })).toEqual({
    arrangeTime: '2024-05-20T11:00:00+08:00',
    arrangeCA: 118,
    arrangeCPH: 35,
    mixers: ['m1'],
    remark: null,
  })
})

it.each<[string, Partial<Order>, string, boolean]>([
  ['same time', {}, '06:00', false],
  ['same minute, but different seconds', { arrangeTime: '2024-05-20T06:00:34+08:00' }, '06:00', false],
  ['different hour', {}, '07:00', true],
  [
    'different hour, but only pumps of the customer',
    { prdTaskPump: [{ type: 'ptpt_selfcar', quantity: 2 }] },
    '07:00',
    false,
  ],
  ['different hour, but not pumped', { pourWay: 'ptpw_self_dump' }, '07:00', false],
])('decides whether pumps must be planned again: %s', (_, fields, bookTime, expected) => {
  const form = { bookDate: '2024-05-20', bookTime, scheduledCa: 1, scheduledEcph: 1, rmcplants: [], remark: '' }
  expect(mustPlanPumpsAgain({ ...order, ...fields }, form)).toBe(expected)
})

it('sends the planned time and volume only if the plant allows it, and pumps only for pumped orders', () => {
  const plan: OpeningPlan = {
    bookDate: '2024-05-20',
    bookTime: '09:00',
    allowDelay: 3,
    ecaScheduler: 120.9,
    ecphScheduler: 35,
    truckMountedPumpCount: 1,
    fixedPumpCount: 0,
    scTruckMountedPumpCount: null,
    selfContainedPumpCount: 0,
    pumpNote: '续打',
    constructionMember: [],
    priority: 1,
    rmcplants: ['m1'],
    remark: '慢',
  }
  const full = reserveBody(order, plan, { canPlanTime: true, workers: ['c1'] })
  expect(full).toMatchObject({
    ecaScheduler: 120,
    etSchedulerBegin: '2024-05-20T09:00:00+08:00',
    etSchedulerEnd: '2024-05-20T12:00:00+08:00',
    constructionWorker: [{ sid: 'c1' }],
    scTruckMountedPumpCount: 0,
    pumpScheduledTimeNotes: '续打',
  })
  const plain = reserveBody({ ...order, pourWay: 'ptpw_self_dump' }, plan, { canPlanTime: false, workers: [] })
  expect(Object.keys(plain)).toEqual([
    'ecaScheduler',
    'ecphScheduler',
    'constructionWorker',
    'priority',
    'mixers',
    'remark',
  ])
  expect(plain.ecaScheduler).toBe(99)
})

it('marks the selected distance as default, and leaves all distances unchanged if none is selected', () => {
  const distance = (name: string, isDefault: 0 | 1) => ({ contractTotalDistID: name, name, totalDist: 10, isDefault })
  const prdTaskTotalDist = [distance('1号线', 0), distance('2号线', 1)]
  const sentDistances = (totalDistances: string) =>
    openingBody({ ...order, prdTaskTotalDist }, { reportCa: 10, scheduledEcph: 40, totalDistances }).totalDistances
  expect(sentDistances('1号线(10公里)')?.map(({ isDefault }) => isDefault)).toEqual([1, 0])
  expect(sentDistances('')).toEqual(prdTaskTotalDist)
  expect(openingBody(order, { reportCa: 10, scheduledEcph: 40, totalDistances: '' })).toEqual({
    reportCA: 10,
    arrangeCPH: 40,
  })
})
