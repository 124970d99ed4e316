import { describe, expect } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { testStoreActions, type StoreActionCase } from '@/testing/storeActions'
import { useTestStore } from '@/testing/testStore'
import type { ListQuery } from '../types'
import { useCarStore } from './car'
import { useDriverStore } from './driver'
import { useDriverauxiliaryStore } from './driverauxiliary'
import { useLocationStore } from './location'
import { useMaterialdriverStore } from './materialdriver'
import { useQrcodeStore } from './qrcode'
import { useReconciliationStore } from './reconciliation'
import { useWaybillStore } from './waybill'

const server = useLocalServer({ now: '2024-05-20T14:30:00+08:00' })
useTestStore()

const DRIVER = 'user0007'
const CUSTOMER = 'user0004'
const PUMPMAN = 'user0008'

const page: ListQuery = { sort: '-createTime', skip: 0, limit: 3, filter: { state: ['ptds_completed'] } }
const sentPage = { ...page, skip: '0', limit: '3' }
const waybillPath = 'bills/api/v1/prd-task-detail'
const threeWaybills = [() => useWaybillStore().getAllWaybill.length, 3] as [() => unknown, unknown]

const statisticsQuery: ListQuery = { limit: 10, filter: { obj: 'driver', objectID: DRIVER, period: 'yearly' } }
const sentStatisticsQuery = { ...statisticsQuery, limit: '-1' }

const waybillActions: StoreActionCase[] = [
  {
    name: 'the statistics of a driver',
    run: () => useWaybillStore().fetchWaybillStatis({ data: statisticsQuery }),
    expectedRequest: ['GET ibase/api/v1/statistics', sentStatisticsQuery],
    expectedState: [() => useWaybillStore().getWaybillStatis.length, 1],
  },
  {
    name: 'a page of waybills',
    run: () => useWaybillStore().fetchWaybillForRefresh({ data: page }),
    expectedRequest: [`GET ${waybillPath}`, sentPage],
    expectedState: threeWaybills,
    expectedError: ['not found', '货单编号错误'],
  },
  {
    name: 'the waybills of a driver',
    run: () => useWaybillStore().fetchWaybillsForRefreshForDriver({ id: DRIVER, data: page }),
    expectedRequest: [`GET ibase/api/v1/prd-task-detail-driver/${DRIVER}`, sentPage],
    expectedState: threeWaybills,
    expectedError: ['access denied', '没有权限'],
  },
  {
    name: 'the waybills of a customer',
    as: 'customer',
    run: () => useWaybillStore().fetchWaybillsForRefreshForCustomer({ id: CUSTOMER, data: page }),
    expectedRequest: [`GET bills/api/v1/prd-task-detail-customer/${CUSTOMER}`, sentPage],
    expectedState: threeWaybills,
  },
  {
    name: 'the waybills of a pumpman',
    as: 'pump',
    run: () => useWaybillStore().fetchWaybillsForRefreshForPump({ id: PUMPMAN, data: page }),
    expectedRequest: [`GET ibase/api/v1/prd-task-detail-pumpman/${PUMPMAN}`, sentPage],
    expectedState: threeWaybills,
  },
  {
    name: 'the waybills of waiting trucks',
    run: () => useWaybillStore().fetchWaybillForStandBy({ data: page }),
    expectedRequest: [`GET ${waybillPath}`, sentPage],
    expectedState: [() => useWaybillStore().getWaybillsForStandby.length, 3],
  },
  {
    name: 'the waybills of trucks at a site',
    run: () => useWaybillStore().fetchWaybillForSite({ data: page }),
    expectedRequest: [`GET ${waybillPath}`, sentPage],
    expectedState: [() => useWaybillStore().getWaybillsForSite.length, 3],
  },
  {
    name: 'a waybill to check',
    run: () => useWaybillStore().fetchWaybillsForCheck({ data: { filter: { taskDetailID: 'waybill0002' } } }),
    expectedRequest: [`GET ${waybillPath}`, { filter: { taskDetailID: 'waybill0002' } }],
    expectedState: [
      () => useWaybillStore().getWaybillsForCheck.map(({ taskDetailID }) => taskDetailID),
      ['waybill0002'],
    ],
  },
  {
    name: 'all waybills of an order',
    run: () => useWaybillStore().fetchWaybillByOrder({ id: 'task0001', data: { limit: 10 } }),
    expectedRequest: [`GET ${waybillPath}`, { limit: '-1', filter: { taskID: 'task0001' } }],
    expectedState: [
      () => new Set(useWaybillStore().getWaybillsForOrder.map(({ taskID }) => taskID)),
      new Set(['task0001']),
    ],
  },
]

const carActions: StoreActionCase[] = [
  {
    name: 'only mixer trucks, despite another filter',
    run: () => useCarStore().fetchAllMixerCars({ data: { limit: -1, filter: { species: ['scsp_portable_pump'] } } }),
    expectedRequest: ['GET base/api/v1/car', { limit: '-1', filter: { species: ['scsp_mixer'] } }],
    expectedState: [
      () => new Set(useCarStore().getAllMixerCars.map(({ species }) => species)),
      new Set(['scsp_mixer']),
    ],
  },
  {
    name: 'the position of a truck',
    run: () => useCarStore().fetchCarLocation({ id: 'car0001', data: { coordsys: 'GCJ02' } }),
    expectedRequest: ['GET ibase/api/v1/car-last-gnss-info/car0001', { coordsys: 'GCJ02' }],
    expectedState: [
      () => useCarStore().getCarLocation,
      expect.objectContaining({ code: '01', vec1: expect.any(Number) }),
    ],
    expectedError: ['GPS data not found', '未获取到车辆GPS'],
  },
  {
    name: 'the queue at the plant',
    run: () => useCarStore().fetchMixingTruckQueue(),
    expectedRequest: ['GET base/api/v1/mixing-truck-queue', { limit: '-1' }],
    expectedState: [() => useCarStore().getMixerQueue[0]?.carID, expect.stringMatching(/^car/)],
  },
  {
    name: 'all mixer trucks of a driver',
    run: () => useDriverStore().fetchDriverBoundMixers({ id: DRIVER, data: { limit: 1 } }),
    expectedRequest: [
      `GET ibase/api/v1/car/driver-bind-car/${DRIVER}`,
      { limit: '-1', filter: { species: ['scsp_mixer'] } },
    ],
    expectedState: [() => useDriverStore().getDriverBoundMixers.length, 1],
  },
  {
    name: 'the converted points of a route',
    run: () =>
      useLocationStore().convertCoordinate({
        data: { locations: '120.1,30.1|120.2,30.2', source: 'WGS84', target: 'BD09' },
      }),
    expectedRequest: [
      'GET ibase/api/v1/assistant/coordinate/convert',
      { locations: '120.1,30.1|120.2,30.2', source: 'WGS84', target: 'BD09' },
    ],
    expectedState: [() => Number(useLocationStore().getResultGPS.dest.longitude), expect.closeTo(120.21, 2)],
  },
]

const bill = { auxiliaryID: 'auxiliary0001' }
const billPage = { sort: '-createTime', limit: 1, filter: { driverID: DRIVER } }

const auxiliaryActions: StoreActionCase[] = [
  {
    name: 'the statistics of a driver',
    run: () => useDriverauxiliaryStore().fetchDriverAuxiliaryStatis({ data: statisticsQuery }),
    expectedRequest: ['GET ibase/api/v1/statistics', sentStatisticsQuery],
    expectedState: [() => useDriverauxiliaryStore().getDriverAuxiliaryStatis.length, 1],
  },
  {
    name: 'a page of auxiliary tasks',
    run: () => useDriverauxiliaryStore().fetchDriverAuxiliarysForRefresh({ data: billPage }),
    expectedRequest: ['GET ibase/api/v1/auxiliary/task', { ...billPage, limit: '1' }],
    expectedState: [() => useDriverauxiliaryStore().getDriverAuxiliaryTotal, 1],
  },
  {
    name: 'an auxiliary task',
    run: () => useDriverauxiliaryStore().fetchAuxiliarybillByOID({ data: { filter: bill } }),
    expectedRequest: ['GET ibase/api/v1/auxiliary/task', { filter: bill }],
    expectedState: [() => useDriverauxiliaryStore().getAuxiliarybillInfo, expect.objectContaining(bill)],
  },
]

const pqePath = '/vantix/webapi/service/pqe'
const authFields = { x_version: '1', x_token: '***' }
const tenantFields = { ...authFields, appCode: 'plant0001' }
const receiptQuery = { driverMobile: '', state: ['mrs_completed' as const], pageNum: 0, pageSize: 10 }
const summaryQuery = { driverMobile: '', startTime: 0, endTime: 2e12 }

const materialActions: StoreActionCase[] = [
  {
    name: 'the totals of the day',
    run: () => useMaterialdriverStore().fetchTodaySummary({ data: summaryQuery }),
    expectedRequest: [`POST ${pqePath}/SvcKroQueryDriverMaterialReceiptSummary/`, { ...tenantFields, ...summaryQuery }],
    expectedState: [() => useMaterialdriverStore().getTodaySummary?.totalCount, expect.any(Number)],
  },
  {
    name: 'the totals of the month',
    run: () => useMaterialdriverStore().fetchMonthSummary({ data: summaryQuery }),
    expectedRequest: [`POST ${pqePath}/SvcKroQueryDriverMaterialReceiptSummary/`, { ...tenantFields, ...summaryQuery }],
    expectedState: [() => useMaterialdriverStore().getMonthSummary?.totalNetWeight, expect.any(Number)],
  },
  {
    name: 'a page of receipts',
    run: () => useMaterialdriverStore().fetchMaterialReceipts({ data: receiptQuery }),
    expectedRequest: [`POST ${pqePath}/SvcKroQueryMaterialReceiptList/`, { ...tenantFields, ...receiptQuery }],
    expectedState: [() => useMaterialdriverStore().getAllMaterialReceipts.length, 10],
  },
  {
    name: 'the waiting receipts',
    run: () => useMaterialdriverStore().fetchMaterialReceiptsForDriver({ data: { state: 'mrs_waiting' } }),
    expectedRequest: [`POST ${pqePath}/SvcKroQueryMaterialReceiptList/`, { ...tenantFields, state: 'mrs_waiting' }],
    expectedState: [
      () => useMaterialdriverStore().getMaterialReceiptsForDriver.map(({ state }) => state),
      ['mrs_waiting'],
    ],
  },
  {
    name: 'the queue of trucks that deliver raw material',
    run: () => useMaterialdriverStore().fetchDriverQueue(),
    expectedRequest: [`POST ${pqePath}/SvcKroQueryPurchaseQueue/`, tenantFields],
    expectedState: [() => useMaterialdriverStore().getDriverQueue.driverQueue?.length, expect.any(Number)],
  },
  {
    name: 'the open purchases of a truck',
    run: () => useMaterialdriverStore().fetchPurchaseList({ data: { car: 'truck1', state: 'mps_uncompleted' } }),
    expectedRequest: [`POST ${pqePath}/SvcQueryPurchase/`, { ...authFields, car: 'truck1', state: 'mps_uncompleted' }],
    expectedState: [() => useMaterialdriverStore().getPurchaseListTotal, expect.any(Number)],
  },
  {
    name: 'the position of a truck that delivers raw material',
    run: () => useMaterialdriverStore().fetchMaterialCarLocation({ carPlateNumber: '浙A3K581' }),
    expectedRequest: ['GET base/api/v1/car-last-gnss-info', { vehicleNo: '浙A3K581' }],
    expectedState: [() => useMaterialdriverStore().getMaterialCarLocation.lon, expect.any(Number)],
  },
  {
    name: 'a position without showing errors',
    run: () =>
      useMaterialdriverStore().fetchMaterialCarLocation({
        carPlateNumber: '浙A3K581',
        isShowTips: false,
      }),
    expectedRequest: ['GET base/api/v1/car-last-gnss-info', { vehicleNo: '浙A3K581' }],
    expectedError: ['GPS data not found', undefined],
  },
  {
    name: 'the reconciliation of a waybill',
    run: () =>
      useReconciliationStore().fetchTaskDetailInfo({
        data: { type: 'ptdct_customer', prdTaskDetailSid: 'waybill0001' },
      }),
    expectedRequest: [
      `POST ${pqePath}/SvcKROQueryPrdTaskDetailInfo/`,
      { ...tenantFields, type: 'ptdct_customer', prdTaskDetailSid: 'waybill0001' },
    ],
    expectedState: [() => useReconciliationStore().getTaskDetailInfo?.code, 'OK'],
    expectedError: ['out of order', undefined],
  },
]

const relation = { relationResourceId: 'waybill0001', relationResourceType: 'prd_task_detail' } as const

const codeActions: StoreActionCase[] = [
  {
    name: 'the QR code of a waybill',
    run: () => useQrcodeStore().createQrcode({ data: relation }),
    expectedRequest: ['POST base/api/v1/QRCode/find-and-create', relation],
    expectedState: [() => useQrcodeStore().getQrcodeInfo, expect.objectContaining(relation)],
  },
]

describe('waybill actions fetch', () => testStoreActions(server, 'driver', waybillActions))
describe('truck actions fetch', () => testStoreActions(server, 'driver', carActions))
describe('auxiliary task actions fetch', () => testStoreActions(server, 'driver', auxiliaryActions))
describe('material and reconciliation actions fetch', () => testStoreActions(server, 'material', materialActions))
describe('QR code actions fetch', () => testStoreActions(server, 'driver', codeActions))
