import { expect, it } from 'vitest'
import type { Order } from '@/store/records/order'
import type { Waybill } from '@/store/records/waybill'
import { useTestStore } from '@/testing/testStore'
import { checkForRole, waybillButtons, waybillContacts, waybillMenu } from './waybillActions'
import { reasonText, waybillFields, type WaybillSettings } from './waybillFields'

useTestStore()

const completed = { taskDetailID: 'w', state: 'ptds_completed', carNo: '08', totalVolume: 10, signVolume: 8 } as Waybill

it.each<[Partial<Waybill>, WaybillSettings, string]>([
  [{ concreteTotalVolume: 9, mortarTotalVolume: 1 }, {}, '10方(混凝土9方+ 砂浆1方）'],
  [
    { concreteTotalVolume: 10, mortarTotalVolume: 0, dryMortarVolume: 0.2, waterVolume: 0.5 },
    { 'wet-pump-water-enabled': true },
    '10方(混凝土10方 + 润泵水0.5方）',
  ],
  [
    { concreteTotalVolume: 10, dryMortarVolume: 0.2, waterVolume: 0 },
    { 'dry-mortar-enabled': true, 'wet-pump-water-enabled': true },
    '10方(混凝土10方 + 干粉砂浆0.2方）',
  ],
  [{}, {}, '10方'],
  [{ totalVolume: 0, concreteTotalVolume: 0 }, {}, '0方'],
])('lists the components of the volume: %j with the settings %j', (volumes, settings, expected) => {
  expect(waybillFields({ ...completed, ...volumes }, {}, settings, false).totalVolumeDisp).toBe(expected)
})

it('shows the fields that are relevant for the customer or the staff', () => {
  const rows = (waybill: Partial<Waybill>, isCustomer = false) =>
    waybillFields({ ...completed, distance: 12.5, ...waybill }, { points: 2 }, {}, isCustomer)
  expect(rows({})).toMatchObject({ signedVolume: '8方', deliveryDistance: '12.50公里', pumpInfoDisp: null })
  expect(rows({}, true)).toMatchObject({ signedVolume: '8方', deliveryDistance: null, remark: '无' })
  expect(rows({ state: 'ptds_unloading' })).toMatchObject({ signedVolume: '8方', deliveryDistance: null })
  expect(rows({ state: 'ptds_unloading', signVolume: 0 }).signedVolume).toBeNull()
  expect(rows({ signVolume: undefined }).signedVolume).toBe('0方')
  const pumped = { pourWay: 'ptpw_pumping', pumpCarNo: 'B01;B02' }
  expect(rows(pumped).pumpInfoDisp).toBe('B01;B02')
  expect(rows({ ...pumped, pumpmanName: '张三' }).pumpInfoDisp).toBe('B01;B02 + 张三')
})

it('shows why a waybill was cancelled or not signed for in full', () => {
  expect(reasonText(completed, false)).toBe('')
  expect(reasonText(completed, true)).toBe('异常签收，原因:未填写')
  const cancelled = { cancelReason: '车辆故障', cancelResponsibleParty: '搅拌站', cancelRemark: '已换车' }
  expect(reasonText({ ...completed, state: 'ptds_cancelled', ...cancelled }, false)).toBe(
    '取消原因:车辆故障(搅拌站), 已换车',
  )
})

it('offers each role its own buttons, menu entries and reconciliation result', () => {
  const titles = (entries: readonly { title: string }[]) => entries.map(({ title }) => title).join()
  expect(titles(waybillButtons('fleet', { ...completed, state: 'ptds_delivering' }))).toBe(
    '电话,定位,异常反馈,卸料开始',
  )
  expect(titles(waybillButtons('pump', completed))).toBe('电话,历史消息')
  expect(titles(waybillMenu('customer', completed))).toBe('历史消息,货单对账,货单小票')
  expect(titles(waybillMenu('customer', { ...completed, state: 'ptds_delaying' }))).toBe('历史消息,货单小票')
  expect(titles(waybillMenu('scheduler', completed))).toBe('历史消息,货单对账')
  expect(titles(waybillMenu('driver', completed))).toBe('历史消息')
  expect(titles(waybillMenu('sale', undefined))).toBe('历史消息')

  const checking = { ptdct_customer: 'ptdccs_abnormal', ptdct_sale: 'ptdccs_normal', ptdct_producer: '' } as const
  const check = (role: Parameters<typeof checkForRole>[0]) => checkForRole(role, { ...completed, checking })?.name
  expect([check('customer'), check('sale'), check('scheduler'), check('driver')]).toEqual([
    '对账异常',
    '已对账',
    undefined,
    undefined,
  ])
})

it('lists the people to call, except the user', () => {
  const manager = { name: '王经理', mobileNo: '1' }
  const worker = { name: '李工', mobileNo: '2' }
  const order = {
    constructionManager: [{ managerUser: manager }],
    prdTaskWorker: [{ memberUser: worker }],
  } as Partial<Order> as Order
  const waybill = { ...completed, driverName: '张三', driverMobileNo: '3' }
  const plant = { tenantName: '搅拌站', schedulerTel: '4' }
  const contactsFor = (...args: [{ name: string; mobileNo: string }, typeof plant | undefined]) =>
    waybillContacts(waybill, order, ...args).map(({ name, role }) => `${name}(${role})`)
  expect(contactsFor({ name: '张三', mobileNo: '3' }, plant)).toEqual([
    '王经理(施工经理)',
    '李工(施工员)',
    '搅拌站(值班调度)',
  ])
  expect(contactsFor(worker, undefined)).toEqual(['王经理(施工经理)', '张三(司机)'])
})
