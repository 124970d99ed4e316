import { expect, it } from 'vitest'
import { useLoginStore } from '@/store/modules/login'
import type { Waybill } from '@/store/records/waybill'
import { useTestStore } from '@/testing/testStore'
import { waybillCard } from './waybillCard'
import { monthText, waybillQuery, type WaybillListRole } from './waybillList'

useTestStore()

it('requests waybills that have left the plant, limited by the selected filters', () => {
  const noFilters = { state: [], createTime: [], checking: [] }
  expect(waybillQuery({ keyword: '', filter: noFilters }, undefined)).toEqual({
    sort: '-createTime',
    filter: { state: ['ptds_delivering', 'ptds_delaying', 'ptds_unloading', 'ptds_returning', 'ptds_completed'] },
  })

  const state = [{ name: '施工中', value: 'ptds_unloading' }]
  const createTime = [{ name: '自定义', value: ['2020-05-01', '2020-05-02'] }]
  const checking = [{ name: '未对账', value: '' }]
  expect(waybillQuery({ keyword: '12', filter: { state, createTime, checking } }, 'contract-1')).toEqual({
    sort: '-createTime',
    keyword: '12',
    filter: {
      contractID: 'contract-1',
      state: ['ptds_unloading'],
      'createTime@BETWEEN': ['2020-05-01T00:00:00+08:00', '2020-05-02T23:59:59+08:00'],
      'checking.ptdct_customer': '',
    },
  })
})

it('summarizes the month in the wording of each role', () => {
  const values = { 'delivery-count': 12, 'cubic-amount': 130.25, 'valid-cubic-amount': 128 }
  const month = { name: '05', start: '', values }
  expect(monthText('driver', month)).toBe('本月发12车130.3方')
  expect(monthText('pump', undefined)).toBe('本月泵0车0方')
  expect(monthText('customer', month)).toBe('本月发12车130.3方，签128.0方')
  // Missing values are left out.
  expect(monthText('customer', { ...month, values: { 'cubic-amount': undefined } })).toBe('本月发车方，签方')
})

it.each<[WaybillListRole, Partial<Waybill>, object]>([
  ['customer', { state: 'ptds_delivering' }, { time: '12分钟', isTimeHighlighted: true, stateName: '运送中' }],
  ['customer', { state: 'ptds_returning' }, { time: '12分钟', isTimeHighlighted: false, stateName: '异常签收' }],
  ['driver', { state: 'ptds_returning' }, { time: '12分钟', isTimeHighlighted: true, stateName: '回程中' }],
  [
    'driver',
    { state: 'ptds_delivering', taskDetailCompute: { estimatedArrivalTime: '2020-05-01T01:30:00Z' } },
    { time: '2020-05-01 09:30', isTimeHighlighted: false },
  ],
  ['driver', { state: 'ptds_delivering', taskDetailCompute: {} }, { time: '', volumes: '发货方量:10方' }],
  [
    'customer',
    { state: 'ptds_completed', signVolume: 8 },
    {
      stateName: '异常签收',
      color: 'color_waybill_status_exception_delivery',
      volumes: '发货方量:10方,签收方量:8方',
    },
  ],
  [
    'customer',
    { state: 'ptds_returning', signVolume: 10, checking: { ptdct_customer: 'ptdccs_normal' } },
    { stateName: '已签收', color: 'color_waybill_status_returning', check: { name: '已对账', tintColor: '#44d7b6' } },
  ],
  ['driver', { state: 'ptds_completed', signVolume: undefined }, { volumes: '发货方量:10方,签收方量:0方' }],
  ['customer', { state: 'ptds_completed', checking: { ptdct_sale: 'ptdccs_normal' } }, { check: { name: '未对账' } }],
])('for the role %s, the card of the waybill %j shows %j', (role, waybill, expected) => {
  useLoginStore().$patch({ roleGroup: { name: role } })
  const card = waybillCard({ ...baseWaybill, ...waybill }, role)
  expect(card).toMatchObject(expected)
})

const baseWaybill = {
  taskDetailID: 'w',
  taskDetailNo: '2005010001',
  totalVolume: 10,
  taskDetailCompute: { estimatedArrivalTime: 12 },
} as Waybill
