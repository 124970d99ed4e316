import dayjs from 'dayjs'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { Order, OrderAlteration } from '@/store/records/order'
import { useTestStore } from '@/testing/testStore'
import {
  bookedValues,
  getChanges,
  earliestDay,
  emptyAlteration,
  volumeBounds,
  type AlterationForm,
} from './alterations/alteration'
import { alterationCard } from './alterations/alterationCard'
import { cancelBody } from './reports/cancelReason'
import { orderReport } from './reports/orderReport'
import { minAddition, SUPPLY_REPORTS, supplyMessage } from './reports/supplyReports'

useTestStore()

describe('a request to change an order', () => {
  beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: dayjs('2024-05-20T10:00').toDate() }))
  afterEach(() => void vi.useRealTimers())

  const at = (time: string) => dayjs(`2024-05-22T${time}`).format()
  const order = {
    taskID: 'o1',
    pourWay: 'ptpw_pumping',
    estimatedTime: at('06:00'),
    etCustomerEnd: at('12:00'),
    estimatedVolume: 120,
    targetVolume: 35,
    etSchedulerBegin: at('06:00'),
    etSchedulerEnd: at('12:00'),
    ecaScheduler: 120,
    ecphScheduler: 35,
  } as Order
  type Edits = Partial<AlterationForm>

  /** Returns the changes that are sent if the user edits only the fields in `edits`. */
  function changes(orderFields: Partial<Order>, edits: Edits) {
    const testedOrder = { ...order, ...orderFields }
    const form = { ...emptyAlteration(), ...bookedValues(testedOrder), ...edits }
    return getChanges(testedOrder, form, (field) => field in edits)
  }

  const unset = '0001-01-01T00:00:00Z'
  const unplanned = { etSchedulerBegin: unset, etSchedulerEnd: unset, ecaScheduler: 0, ecphScheduler: 0 }
  const differentPlan = {
    ecaScheduler: 80,
    ecphScheduler: 40,
    etSchedulerBegin: at('13:00'),
    etSchedulerEnd: at('18:00'),
  }
  const yesterday = { estimatedTime: '2024-05-19T06:00:00+08:00', etCustomerEnd: '2024-05-19T12:00:00+08:00' }
  const wholeDay = { etStart: at('06:00'), etEnd: dayjs(at('06:00')).add(1, 'day').format() }

  it.each<[string, Partial<Order>, Edits, object]>([
    ['no edits, planned as booked', {}, {}, {}],
    [
      'no edits, planned differently from the booking',
      differentPlan,
      {},
      { ca: 120, ecph: 35, etStart: at('06:00'), etEnd: at('12:00') },
    ],
    [
      'no edits, planned differently, and the booked day has passed',
      { ...differentPlan, ...yesterday },
      {},
      { ca: 120, ecph: 35 },
    ],
    ['only the speed edited', differentPlan, { targetVolume: 50 }, { ecph: 50 }],
    ['a volume that is already planned', { ecaScheduler: 121 }, { estimatedVolume: 121 }, {}],
    ['a new volume for an order without a plan', unplanned, { estimatedVolume: 121 }, { ca: 121 }],
    ['a volume that is already arranged', { ...unplanned, scheduledCa: 121 }, { estimatedVolume: 121 }, {}],
    ['a speed that is already arranged', { ...unplanned, scheduledEcph: 50 }, { targetVolume: 50 }, {}],
    [
      'the booked values selected again, planned differently',
      differentPlan,
      { estimatedVolume: 120, targetVolume: 35, bookTime: '上午' },
      { ca: 120, ecph: 35, etStart: at('06:00'), etEnd: at('12:00') },
    ],
    ['a time that is already arranged', { ...unplanned, arrangeTime: at('14:00') }, { bookTime: '下午' }, {}],
    [
      'all values edited',
      {},
      { estimatedVolume: 220, isVolumeTyped: true, targetVolume: 40, bookTime: '全天' },
      { ca: '220.00', ecph: 40, ...wholeDay },
    ],
  ])('contains the requested values that differ from the plan: %s', (_, orderFields, edits, expected) => {
    expect(changes(orderFields, edits)).toEqual(expected)
  })

  it('can change the volume by up to 100 cubic metres, and can ask for today only if a salesman sends it', () => {
    expect([volumeBounds(order), volumeBounds({ ...order, estimatedVolume: 50 })]).toEqual([
      { min: 20, max: 220 },
      { min: 1, max: 150 },
    ])
    expect([
      earliestDay(order, false),
      earliestDay({ ...order, pourWay: '' }, false),
      earliestDay(order, true),
    ]).toEqual(['2024-05-22', '2024-05-21', '2024-05-20'])
  })

  it.each([
    [{}, undefined, undefined],
    [{ processTime: '0001-01-01T00:00:00Z' }, undefined, undefined],
    [{ processTime: at('08:00'), processResult: 1 }, '已同意', '已同意 05-22 08:00'],
    [
      { processTime: at('08:00'), processResult: 0, processRemark: '撤回变更' },
      '已撤回',
      '已拒绝, 撤回变更 05-22 08:00',
    ],
    [{ processTime: at('08:00'), processRemark: '来不及' }, '已拒绝', '已拒绝, 来不及 05-22 08:00'],
  ])('shows its result: %j', (outcome, state, result) => {
    const alteration = { message: '供货方量变更为220，变更原因：改期', ...outcome } as OrderAlteration
    const card = alterationCard(alteration)
    expect([card.state, card.details.result, card.request.changes]).toEqual([state, result, '供货方量变更为220'])
  })
})

it.each([
  ['工地未准备好', '', '工地未准备好。 '],
  ['工地未准备好', '改期', '工地未准备好, 改期。 '],
  ['', '改期', '改期'],
])('combines the selected reason "%s" and the typed reason "%s" for cancelling an order', (chosen, typed, reason) => {
  expect(cancelBody(chosen, typed)).toEqual({
    cancelReason: reason,
    cancelRemark: reason,
    cancelResponsibilityParty: '施工方',
    notes: reason,
  })
})

it('adds the requested volume to the reported one, and calculates the smallest addition that covers the delivered volume', () => {
  const supply = { stageConstructionCubic: 10.2, estimatedConstructionSpeed: 35 }
  const { body, params } = supplyMessage(SUPPLY_REPORTS.resume, { taskID: 'o1', reportCa: 96.4 }, supply, '施工端')
  expect(body).toBe('恢复供应 方量追加(减)10.2方, 累计报方为106.6,供货速度为35方/小时。')
  expect(JSON.parse(params ?? '')).toEqual({ reportCa: 96.4, ...supply, calculateCA: 106.6, role: '施工端' })
  expect(minAddition({ reportCa: 100, deliverCa: 60 })).toBe(-39)
  expect(SUPPLY_REPORTS.amount.initialValues({ reportCa: 20.1, deliverCa: 40.3 } as Order).stageConstructionCubic).toBe(
    21.2,
  )
})

it("offers actions that fit the order's state and the user's role, and causes that fit the action", () => {
  const { initialValues, choices } = orderReport({ taskID: 'o1', state: 'pts_opening' }, false)
  expect(initialValues.handleSelected).toBe('取消订单')
  expect(Object.keys(choices('暂停供应').exception ?? {})).toContain('质量不合格')
  expect(choices('提高供应速度')).toMatchObject({ exception: { 断料了: '施工方' }, handleTime: undefined })

  const sale = orderReport({ taskID: 'o1', state: 'pts_opening' }, true)
  expect([sale.initialValues.handleSelected, sale.choices('').exception]).toEqual(['', undefined])
  expect(sale.choices('').handle).toEqual(['取消订单', '其他方案'])
})
