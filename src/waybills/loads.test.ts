import { beforeEach, expect, it } from 'vitest'
import { reportMessage, type ReportValues } from '@/common/reports/exceptionReport'
import type { RoleGroupName } from '@/config/roles/roleGroups'
import type { MixerCar } from '@/store/records/car'
import type { MaterialReceipt } from '@/store/records/materialReceipt'
import type { Waybill, WaybillState } from '@/store/records/waybill'
import { carsOf } from './cars/myCars'
import { cardFields, receiptFields } from './receipts/receiptFields'
import { findingOf, keepFinding, keptFinding } from './reconciliation/waybillCheck'
import { waybillReport } from './reports/exceptions'

beforeEach(() => localStorage.clear())

it.each<[RoleGroupName, WaybillState, body: string, type: string]>([
  ['driver', 'ptds_returning', '轮胎炸了。请求请求转料。预计处理时间: 半小时内。', 'transfermaterial'],
  ['fleet', 'ptds_delivering', '轮胎炸了。请求请求转料。预计处理时间: 半小时内。', 'transfermaterial'],
  ['customer', 'ptds_delaying', '工地未准备好。请求暂停发货。预计处理时间: 半小时内。', 'common'],
  ['customer', 'ptds_unloading', '质量不合格。请求回厂处理。预计处理时间: 半小时内。', 'backtreat'],
  ['customer', 'ptds_completed', '漏浆。请求回电。', 'common'],
])('offers %s a report of a load in %s that says "%s"', (role, state, body, type) => {
  const subject = waybillReport({ taskDetailID: 'w', taskDetailNo: 'W', state }, { taskID: 'o', taskNo: 'O' }, role)
  const chosen = { exceptionSelected: '', handleSelected: '', handleTimeSelected: '', ...subject.start }
  const typed = chosen.handleSelected ? {} : { exceptionText: '漏浆', handleText: '回电' }
  const values: ReportValues = { exceptionText: '', handleText: '', ...chosen, ...typed }
  expect(reportMessage(subject, values)).toMatchObject({ body, type: `report_apply_prd_task_detail_${type}` })
})

it.each([
  [null, 'ptdccs_normal', 8],
  [8, 'ptdccs_normal', 8],
  [0, 'ptdccs_abnormal', 0],
])('finds a load signed for 8 with %s to be %s', (signVolume, checkState, actualSignVolume) => {
  const finding = findingOf({ signVolume: 8 } as Waybill, { signVolume, reason: '' })
  expect(finding).toEqual({ checkState, actualSignVolume, reason: '' })
  keepFinding('load', finding)
  expect(keptFinding('load')).toEqual(finding)
})

it('lists the trucks that a driver has for now before his own, and none twice', () => {
  const car = (carID: string) => ({ carID }) as MixerCar
  const mine = carsOf([car('own'), car('old')], [car('a'), car('own'), car('b')])
  expect(mine.map(({ carID }) => carID)).toEqual(['b', 'a', 'own', 'old'])
})

it('tells weights in tons, and when a truck will be back that took as long to come', () => {
  const at = (time: string) => new Date(`2024-05-20T${time}:00`).getTime()
  const times = { deliveryTime: at('08:00'), estimatedArrivalTime: at('09:30'), updateTime: at('11:00') }
  const receipt = { ...times, driverName: '赵根生', netWeight: 12_500, distance: 35.456 } as MaterialReceipt
  expect(cardFields(receipt, true)).toMatchObject({
    driverName: null,
    netWeight: '12.50吨',
    returnTime: '2024-05-20 12:30',
    createTime: '',
  })
  expect(receiptFields(receipt)).toMatchObject({ netWeight: '12.5吨', distance: '35.46公里' })
})
