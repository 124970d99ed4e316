import { describe, expect, it } from 'vitest'
import type { Order } from '@/store/records/order'
import type { Project } from '@/store/records/project'
import { useTestStore } from '@/testing/testStore'
import { emptyGuideForm, type GuideForm } from './guideForm'
import { orderToModify, planToCreate, sequenceToCreate, sequenceToModify, type GuideInput } from './orderRecords'

useTestStore()

const project = {
  contractID: 'garden',
  totalDistances: [
    { contractTotalDistID: 'd1', name: '主线', totalDist: 12 },
    { contractTotalDistID: 'd2', name: '绕行', totalDist: 15.5 },
  ],
} as Project

const grades = [
  { strengthID: 'g30', strengthNo: 'C30', state: 'sss_enabled' },
  { strengthID: 'g30b', strengthNo: 'C30', state: 'sss_enabled' },
]

const pumped: Partial<GuideForm> = {
  pourWay: 'ptpw_pumping',
  truckMountedPumpCount: 1,
  fixedPumpCount: 2,
  pumpArm: 37.5,
}

function input(values: Partial<GuideForm>, more: Partial<GuideInput> = {}): GuideInput {
  const form: GuideForm = {
    ...emptyGuideForm(),
    constructionSite: '3层梁板',
    stageAmount: 12.5,
    strengthNo: 'C30',
    bookDate: '2024-05-22',
    bookDurationStart: '2024-05-23',
    bookDurationFinish: '2024-05-30',
    bookTime: '上午',
    ...values,
  }
  return { form, stages: [form], project, role: 'customer', grades, orders: [], sequence: undefined, ...more }
}

const period = { begin: '2024-05-22T06:00:00+08:00', end: '2024-05-22T12:00:00+08:00' }
const loadedOrders = [
  { tid: 't', taskID: 'a', taskNo: '001', distance: 12, state: 'pts_arranging' },
  { tid: 't', taskID: 'b', taskNo: '002', distance: 12, state: 'pts_signing' },
] as Order[]

describe('the request data of the order guide', () => {
  it('contains one order for each stage, with the pumps and times that they share', () => {
    const { form } = input(pumped)
    const columnStage = { ...form, constructionSite: '3层柱', stageAmount: 30 }
    const sent = sequenceToCreate(input(pumped, { stages: [form, columnStage] }))
    expect(sent).toMatchObject({
      isHazy: 1,
      remark: '',
      etCustomerBegin: period.begin,
      etCustomerEnd: period.end,
      fixedPumpCount: 2,
      truckMountedPumpCount: 1,
      selfContainedPumpCount: null,
      scTruckMountedPumpCount: null,
    })
    const first = {
      contractID: 'garden',
      createParty: 'ptct_construction_site',
      constructionSite: '3层梁板',
      estimatedVolume: 12,
      targetVolume: 35,
      address: '',
      prdTaskGeofence: { type: '', center: [], radius: 200 },
      contactName: '',
      contactMobileNo: '',
      remark: '',
      strengthNo: 'C30',
      strengthID: 'g30',
      prdTaskCharacteristic: [],
      stoneSpecification: '5-31.5',
      age: 28,
      slump: 120,
      slumpDeviation: 30,
      pourWay: 'ptpw_pumping',
      pumpHeight: null,
      pumpLength: null,
      pumpArm: 37,
      points: 3,
    }
    expect(sent.tasks).toEqual([first, { ...first, constructionSite: '3层柱', estimatedVolume: 30 }])
  })

  it('contains copied features without the data that the server added for the original order', () => {
    const storedFeature = { characteristicID: 'p6', numberCubic: 8, price: 35, sid: 'row-1', taskSid: 'a' }
    const sent = sequenceToCreate(input({ prdTaskCharacteristic: [storedFeature] }))
    expect(sent.tasks?.[0]?.prdTaskCharacteristic).toEqual([
      { characteristicID: 'p6', numberCubic: 8, data2: 0, price: 0 },
    ])
  })

  it('contains no pumps for other pouring methods, even if the user has entered some', () => {
    const sent = sequenceToCreate(input({ ...pumped, pourWay: 'ptpw_other', points: 4 }))
    expect(sent).toMatchObject({ fixedPumpCount: 0, truckMountedPumpCount: 0, scTruckMountedPumpCount: 0 })
    expect(sent.tasks?.[0]).toMatchObject({ pumpHeight: 0, pumpLength: 0, pumpArm: 0, points: 4 })
  })

  it.each([
    { chosen: ['绕行(15.5公里)', '主线(12公里)'], defaultDistance: '', sent: { d2: 1, d1: 0 } },
    { chosen: ['绕行(15.5公里)', '主线(12公里)'], defaultDistance: '主线(12公里)', sent: { d2: 0, d1: 1 } },
    { chosen: ['绕行(15.5公里)'], defaultDistance: '主线(12公里)', sent: { d2: 1 } },
    { chosen: [], defaultDistance: '', sent: {} },
  ])(
    "contains the salesman's haul distances $chosen, with at most one default",
    ({ chosen, defaultDistance, sent }) => {
      const [order] = sequenceToCreate(input({ totalDistances: chosen, defaultDistance }, { role: 'sale' })).tasks ?? []
      expect(order?.createParty).toBe('ptct_concrete_manufacturer')
      expect(order?.prdTaskTotalDist).toEqual(
        Object.entries(sent).map(([contractTotalDistID, isDefault]) => ({ contractTotalDistID, isDefault })),
      )
    },
  )

  it('contains the order, the first and last day, and the frequency of a plan', () => {
    expect(planToCreate(input({ ...pumped, bookFrequency: 2 }))).toMatchObject({
      prdTask: {
        contractID: 'garden',
        estimatedVolume: 12,
        prdTaskPump: [
          { type: 'ptpt_fixed', quantity: 2 },
          { type: 'ptpt_car', quantity: 1 },
          { type: 'ptpt_selfprepare', quantity: null },
          { type: 'ptpt_selfcar', quantity: null },
        ],
      },
      beginTime: '2024-05-23',
      endTime: '2024-05-30',
      etCustomerBegin: '2024-05-23T06:00:00+08:00',
      etCustomerEnd: '2024-05-23T12:00:00+08:00',
      frequency: 2,
    })
  })

  it("contains either the customer's volume and speed or the salesman's, never both", () => {
    const change = input(pumped, { orders: loadedOrders, sequence: { sid: 's', sequenceTask: [] } })
    const single = orderToModify('customer', change)
    expect(single).toMatchObject({ tid: 't', taskID: 'a', distance: 12, estimatedVolume: 12, truckMountedPumpCount: 1 })
    expect(single).toMatchObject({ estimatedTime: period.begin, etCustomerEnd: period.end })
    expect(single).not.toHaveProperty('ecaSalesman')

    change.stages = [change.form, { ...change.form, stageAmount: 118 }]
    const sequence = sequenceToModify('salesman', change)
    expect(sequence).toMatchObject({ sid: 's', isHazy: 1, etSalesmanBegin: period.begin, etSalesmanEnd: period.end })
    expect(sequence.tasks).toMatchObject([
      { taskID: 'a', taskNo: '001', ecaSalesman: 12, ecphSalesman: 35 },
      { taskID: 'b', taskNo: '002', ecaSalesman: 118, ecphSalesman: 35 },
    ])
    expect(sequence.tasks?.[0]).not.toHaveProperty('estimatedVolume')
  })
})
