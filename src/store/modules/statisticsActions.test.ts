import { describe, expect, test } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { testStoreActions, type StoreActionCase } from '@/testing/storeActions'
import { signInAs, useTestStore } from '@/testing/testStore'
import { useStatiscustomerStore } from './statiscustomer'
import { useStatisschedulerStore } from './statisscheduler'
import { useStatiswaybillStore } from './statiswaybill'

const server = useLocalServer({ now: '2024-05-20T14:30:00+08:00' })
useTestStore()

const thisYear = { sort: 'name', filter: { obj: 'g', period: 'monthly', range: 'year' } }
const statisticsRequest = 'GET ibase/api/v1/statistics'
const months = ['2024-01', '2024-02', '2024-03', '2024-04', '2024-05']

const periods = [
  ['fetchSchedulerStatis', 'getSchedulerStatis'],
  ['fetchSchedulerTodayStatis', 'getSchedulerTodayStatis'],
  ['fetchSchedulerYesterdayStatis', 'getSchedulerYesterdayStatis'],
  ['fetchSchedulerTendayStatis', 'getSchedulerTendayStatis'],
  ['fetchSchedulerMonthStatis', 'getSchedulerMonthStatis'],
  ['fetchSchedulerYearStatis', 'getSchedulerYearStatis'],
  ['fetchSchedulerYearStatisForLastYear', 'getSchedulerYearStatisForLastYear'],
  ['fetchSchedulerLastYearTodayStatis', 'getSchedulerLastYearTodayStatis'],
] as const

const periodActions = periods.map(([fetch, getter]): StoreActionCase => ({
  name: `rows for ${getter}`,
  run: () => useStatisschedulerStore()[fetch]({ data: thisYear }),
  expectedRequest: [statisticsRequest, { ...thisYear, limit: '-1' }],
  expectedState: [() => useStatisschedulerStore()[getter].map(({ name }) => name), months],
}))

const page = { sort: '-values.cubic-amount', skip: 0, limit: 2, filter: { obj: 'project', period: 'monthly' } }
const sentPage = { ...page, skip: '0', limit: '2' }

const pages = [
  ['fetchStatisWaybillsForRefresh', 'getAllStatisWaybill'],
  ['fetchReturnWaybillsForRefresh', 'getAllReturnWaybill'],
  ['fetchRuptWaybillsForRefresh', 'getAllRuptWaybill'],
  ['fetchAccumulatedWaybillsForRefresh', 'getAllAccumulatedWaybill'],
] as const

const pageActions = pages.map(([fetch, getter]): StoreActionCase => ({
  name: `rows for ${getter}`,
  run: () => useStatiswaybillStore()[fetch]({ data: page }),
  expectedRequest: [statisticsRequest, sentPage],
  expectedState: [() => useStatiswaybillStore()[getter].length, 2],
}))

const tripQuery = { group: 'car', gather: '["mixersSent"]', skip: 0, limit: 2, filter: {} }
const customerQuery = { limit: -1, filter: { customerID: ['customer0001'] } }
const CUSTOMER = 'user0004'
const CONTRACT = 'contract0001'
const ORDER = 'task0001'
const contractQuery = { limit: -1, filter: { contractID: [CONTRACT] } }
const projectQuery = { filter: { obj: 'project', objectID: CONTRACT, period: 'monthly', range: 'year' } }

const otherActions: StoreActionCase[] = [
  {
    name: 'the stock of the plant',
    run: () => useStatisschedulerStore().fetchStockStatis({ data: { filter: { state: 'mis_enabled' } } }),
    expectedRequest: ['GET base/api/v1/inventory', { limit: '-1', filter: { state: 'mis_enabled' } }],
    expectedState: [() => useStatisschedulerStore().getStockStatis.length > 0, true],
  },
  {
    name: 'trips by truck',
    run: () => useStatisschedulerStore().fetchVehiclesForRefresh({ data: tripQuery }),
    expectedRequest: [
      'GET ibase/api/v1/statistics/detail',
      { ...tripQuery, gather: ['mixersSent'], skip: '0', limit: '2' },
    ],
    expectedState: [() => useStatisschedulerStore().getAllVehicle.length, 2],
  },
  {
    name: 'customers by ID',
    run: () => useStatisschedulerStore().batchFetchCustomersByOIDs({ data: customerQuery }),
    expectedRequest: ['GET base/api/v1/salcustomer', { ...customerQuery, limit: '-1' }],
    expectedState: [
      () => useStatisschedulerStore().batchGetCustomers?.map(({ customerID }) => customerID),
      ['customer0001'],
    ],
  },
  {
    name: 'projects by ID',
    run: () => useStatisschedulerStore().batchFetchProjectsByOIDs({ data: contractQuery }),
    expectedRequest: ['GET bills/api/v1/sal-contract', { ...contractQuery, limit: '-1' }],
    expectedState: [() => useStatisschedulerStore().batchGetProjects?.map(({ contractID }) => contractID), [CONTRACT]],
  },
  {
    name: 'the sums of returned concrete',
    run: () => useStatiswaybillStore().fetchAmount({ data: { limit: 1, gather: '["returnVolume"]' } }),
    expectedRequest: ['GET bills/api/v1/prd-remain', { limit: '1', gather: ['returnVolume'] }],
    expectedState: [() => useStatiswaybillStore().getAmount.gatherResult, { returnVolume: expect.any(Number) }],
  },
]

const customerActions: StoreActionCase[] = [
  {
    name: 'statistics of a project by month',
    run: () => useStatiscustomerStore().fetchProjectStatis({ data: projectQuery }),
    expectedRequest: [statisticsRequest, { ...projectQuery, limit: '-1' }],
    expectedState: [() => useStatiscustomerStore().getProjectStatis.map(({ name }) => name), months],
  },
  {
    name: 'statistics of a project for the year',
    run: () => useStatiscustomerStore().fetchProjectStatisForCustomer({ data: projectQuery }),
    expectedRequest: [statisticsRequest, { ...projectQuery, limit: '-1' }],
    expectedState: [
      () => new Set(useStatiscustomerStore().getProjectStatisForCustomer.map(({ objectID }) => objectID)),
      new Set([CONTRACT]),
    ],
  },
  {
    name: 'the orders of a customer',
    run: () => useStatiscustomerStore().fetchOrdersForCustomer({ id: CUSTOMER, data: { limit: -1 } }),
    expectedRequest: [`GET bills/api/v1/prd-task-worker-manager/${CUSTOMER}`, { limit: '-1' }],
    expectedState: [() => useStatiscustomerStore().getAllOrderForCustomer.length > 0, true],
    expectedError: ['access denied', '没有权限'],
  },
  {
    name: 'waybills of an order, with a filter',
    run: () =>
      useStatiscustomerStore().fetchWaybillByOrder({ id: ORDER, data: { filter: { state: ['ptds_completed'] } } }),
    expectedRequest: [
      'GET bills/api/v1/prd-task-detail',
      { limit: '-1', filter: { state: ['ptds_completed'], taskID: ORDER } },
    ],
    expectedState: [
      () => new Set(useStatiscustomerStore().getWaybillsForOrder.map(({ taskID }) => taskID)),
      new Set([ORDER]),
    ],
  },
]

describe('fetches', () => {
  testStoreActions(server, 'senior', [...periodActions, ...pageActions, ...otherActions])
  testStoreActions(server, 'customer', customerActions)
})

test('the next page is appended, and the sums of the first page are kept', async () => {
  await signInAs('senior', server)
  const lists = useStatiswaybillStore()
  const query = { ...page, gather: '["values.cubic-amount"]' }
  await lists.fetchRuptWaybillsForRefresh({ data: query })
  const [total, sums] = [lists.getRuptWaybillTotal, lists.getRuptWaybillGatherResult]
  await lists.fetchRuptWaybillsForAppend({ data: { ...page, skip: 2, limit: 1 } })
  expect(lists.getAllRuptWaybill).toHaveLength(3)
  expect([lists.getRuptWaybillTotal, lists.getRuptWaybillGatherResult]).toEqual([total, sums])
  expect(sums).toEqual({ 'values.cubic-amount': expect.any(Number) })
})

test("fetching statistics does not modify the caller's query", async () => {
  await signInAs('senior', server)
  const query = structuredClone(thisYear)
  await useStatisschedulerStore().fetchSchedulerStatis({ data: query })
  expect(query).toEqual(thisYear)
})
