import { describe, expect } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { testStoreActions, type StoreActionCase } from '@/testing/storeActions'
import { useShell } from '@/testing/shell'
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
useShell()

const DRIVER = 'user0007'
const CUSTOMER = 'user0004'
const PUMPMAN = 'user0008'

const page: ListQuery = { sort: '-createTime', skip: 0, limit: 3, filter: { state: ['ptds_completed'] } }
const sentPage = { ...page, skip: '0', limit: '3' }
const waybills = 'bills/api/v1/prd-task-detail'
const firstThree = [() => useWaybillStore().getAllWaybill.length, 3] as [() => unknown, unknown]

const figures: ListQuery = { limit: 10, filter: { obj: 'driver', objectID: DRIVER, period: 'yearly' } }
const allFigures = { ...figures, limit: '-1' }

const waybillActions: StoreActionCase[] = [
  {
    name: 'counts the waybills of a driver',
    act: () => useWaybillStore().fetchWaybillStatis({ data: figures }),
    expectedRequest: ['GET ibase/api/v1/statistics', allFigures],
    gives: [() => useWaybillStore().getWaybillStatis.length, 1],
  },
  {
    name: 'lists waybills',
    act: () => useWaybillStore().fetchWaybillForRefresh({ data: page }),
    expectedRequest: [`GET ${waybills}`, sentPage],
    gives: firstThree,
    refused: ['not found', '货单编号错误'],
  },
  {
    name: 'lists the waybills of a driver',
    act: () => useWaybillStore().fetchWaybillsForRefreshForDriver({ id: DRIVER, data: page }),
    expectedRequest: [`GET ibase/api/v1/prd-task-detail-driver/${DRIVER}`, sentPage],
    gives: firstThree,
    refused: ['access denied', '没有权限'],
  },
  {
    name: 'lists the waybills of a site',
    as: 'customer',
    act: () => useWaybillStore().fetchWaybillsForRefreshForCustomer({ id: CUSTOMER, data: page }),
    expectedRequest: [`GET bills/api/v1/prd-task-detail-customer/${CUSTOMER}`, sentPage],
    gives: firstThree,
  },
  {
    name: 'lists the waybills of a pumpman',
    as: 'pump',
    act: () => useWaybillStore().fetchWaybillsForRefreshForPump({ id: PUMPMAN, data: page }),
    expectedRequest: [`GET ibase/api/v1/prd-task-detail-pumpman/${PUMPMAN}`, sentPage],
    gives: firstThree,
  },
  {
    name: 'lists waiting trucks',
    act: () => useWaybillStore().fetchWaybillForStandBy({ data: page }),
    expectedRequest: [`GET ${waybills}`, sentPage],
    gives: [() => useWaybillStore().getWaybillsForStandby.length, 3],
  },
  {
    name: 'lists trucks at a site',
    act: () => useWaybillStore().fetchWaybillForSite({ data: page }),
    expectedRequest: [`GET ${waybills}`, sentPage],
    gives: [() => useWaybillStore().getWaybillsForSite.length, 3],
  },
  {
    name: 'finds the scanned waybill',
    act: () => useWaybillStore().fetchWaybillsForCheck({ data: { filter: { taskDetailID: 'waybill0002' } } }),
    expectedRequest: [`GET ${waybills}`, { filter: { taskDetailID: 'waybill0002' } }],
    gives: [() => useWaybillStore().getWaybillsForCheck.map(({ taskDetailID }) => taskDetailID), ['waybill0002']],
  },
  {
    name: 'lists all waybills of an order, whatever the page',
    act: () => useWaybillStore().fetchWaybillByOrder({ id: 'task0001', data: { limit: 10 } }),
    expectedRequest: [`GET ${waybills}`, { limit: '-1', filter: { taskID: 'task0001' } }],
    gives: [() => new Set(useWaybillStore().getWaybillsForOrder.map(({ taskID }) => taskID)), new Set(['task0001'])],
  },
]

const carActions: StoreActionCase[] = [
  {
    name: 'lists mixers alone, whatever vehicles are asked for',
    act: () => useCarStore().fetchAllMixerCars({ data: { limit: -1, filter: { species: ['scsp_portable_pump'] } } }),
    expectedRequest: ['GET base/api/v1/car', { limit: '-1', filter: { species: ['scsp_mixer'] } }],
    gives: [() => new Set(useCarStore().getAllMixerCars.map(({ species }) => species)), new Set(['scsp_mixer'])],
  },
  {
    name: 'tells where a truck is',
    act: () => useCarStore().fetchCarLocation({ id: 'car0001', data: { coordsys: 'GCJ02' } }),
    expectedRequest: ['GET ibase/api/v1/car-last-gnss-info/car0001', { coordsys: 'GCJ02' }],
    gives: [() => useCarStore().getCarLocation, expect.objectContaining({ code: '01', vec1: expect.any(Number) })],
    refused: ['GPS data not found', '未获取到车辆GPS'],
  },
  {
    name: 'tells who waits at the plant',
    act: () => useCarStore().fetchMixingTruckQueue(),
    expectedRequest: ['GET base/api/v1/mixing-truck-queue', { limit: '-1' }],
    gives: [() => useCarStore().getMixerQueue[0]?.carID, expect.stringMatching(/^car/)],
  },
  {
    name: 'lists the mixers of a driver',
    act: () => useDriverStore().fetchDriverBoundMixers({ id: DRIVER, data: { limit: 1 } }),
    expectedRequest: [
      `GET ibase/api/v1/car/driver-bind-car/${DRIVER}`,
      { limit: '-1', filter: { species: ['scsp_mixer'] } },
    ],
    gives: [() => useDriverStore().getDriverBoundMixers.length, 1],
  },
  {
    name: 'converts the points of a route',
    act: () =>
      useLocationStore().convertCoordinate({
        data: { locations: '120.1,30.1|120.2,30.2', source: 'WGS84', target: 'BD09' },
      }),
    expectedRequest: [
      'GET ibase/api/v1/assistant/coordinate/convert',
      { locations: '120.1,30.1|120.2,30.2', source: 'WGS84', target: 'BD09' },
    ],
    gives: [() => Number(useLocationStore().getResultGPS.dest.longitude), expect.closeTo(120.21, 2)],
  },
]

const bill = { auxiliaryID: 'auxiliary0001' }
const billPage = { sort: '-createTime', limit: 1, filter: { driverID: DRIVER } }

const auxiliaryActions: StoreActionCase[] = [
  {
    name: 'counts the auxiliary bills of a driver',
    act: () => useDriverauxiliaryStore().fetchDriverAuxiliaryStatis({ data: figures }),
    expectedRequest: ['GET ibase/api/v1/statistics', allFigures],
    gives: [() => useDriverauxiliaryStore().getDriverAuxiliaryStatis.length, 1],
  },
  {
    name: 'lists auxiliary bills',
    act: () => useDriverauxiliaryStore().fetchDriverAuxiliarysForRefresh({ data: billPage }),
    expectedRequest: ['GET ibase/api/v1/auxiliary/task', { ...billPage, limit: '1' }],
    gives: [() => useDriverauxiliaryStore().getDriverAuxiliaryTotal, 1],
  },
  {
    name: 'shows an auxiliary bill',
    act: () => useDriverauxiliaryStore().fetchAuxiliarybillByOID({ data: { filter: bill } }),
    expectedRequest: ['GET ibase/api/v1/auxiliary/task', { filter: bill }],
    gives: [() => useDriverauxiliaryStore().getAuxiliarybillInfo, expect.objectContaining(bill)],
  },
]

const pqe = '/vantix/webapi/service/pqe'
const signed = { x_version: '1', x_token: '***' }
const ofPlant = { ...signed, appCode: 'plant0001' }
const receipts = { driverMobile: '', state: ['mrs_completed' as const], pageNum: 0, pageSize: 10 }
const day = { driverMobile: '', startTime: 0, endTime: 2e12 }

const materialActions: StoreActionCase[] = [
  {
    name: 'sums up the deliveries of today',
    act: () => useMaterialdriverStore().fetchTodaySummary({ data: day }),
    expectedRequest: [`POST ${pqe}/SvcKroQueryDriverMaterialReceiptSummary/`, { ...ofPlant, ...day }],
    gives: [() => useMaterialdriverStore().getTodaySummary?.totalCount, expect.any(Number)],
  },
  {
    name: 'sums up the deliveries of the month',
    act: () => useMaterialdriverStore().fetchMonthSummary({ data: day }),
    expectedRequest: [`POST ${pqe}/SvcKroQueryDriverMaterialReceiptSummary/`, { ...ofPlant, ...day }],
    gives: [() => useMaterialdriverStore().getMonthSummary?.totalNetWeight, expect.any(Number)],
  },
  {
    name: 'lists material receipts',
    act: () => useMaterialdriverStore().fetchMaterialReceipts({ data: receipts }),
    expectedRequest: [`POST ${pqe}/SvcKroQueryMaterialReceiptList/`, { ...ofPlant, ...receipts }],
    gives: [() => useMaterialdriverStore().getAllMaterialReceipts.length, 10],
  },
  {
    name: 'lists the receipts under way',
    act: () => useMaterialdriverStore().fetchMaterialReceiptsForDriver({ data: { state: 'mrs_waiting' } }),
    expectedRequest: [`POST ${pqe}/SvcKroQueryMaterialReceiptList/`, { ...ofPlant, state: 'mrs_waiting' }],
    gives: [() => useMaterialdriverStore().getMaterialReceiptsForDriver.map(({ state }) => state), ['mrs_waiting']],
  },
  {
    name: 'tells who waits with material',
    act: () => useMaterialdriverStore().fetchDriverQueue(),
    expectedRequest: [`POST ${pqe}/SvcKroQueryPurchaseQueue/`, ofPlant],
    gives: [() => useMaterialdriverStore().getDriverQueue.driverQueue?.length, expect.any(Number)],
  },
  {
    name: 'lists the open purchases of a truck',
    act: () => useMaterialdriverStore().fetchPurchaseList({ data: { car: 'truck1', state: 'mps_uncompleted' } }),
    expectedRequest: [`POST ${pqe}/SvcQueryPurchase/`, { ...signed, car: 'truck1', state: 'mps_uncompleted' }],
    gives: [() => useMaterialdriverStore().getPurchaseListTotal, expect.any(Number)],
  },
  {
    name: 'tells where a material truck is',
    act: () => useMaterialdriverStore().fetchMaterialCarLocation({ carPlateNumber: '浙A3K581' }),
    expectedRequest: ['GET base/api/v1/car-last-gnss-info', { vehicleNo: '浙A3K581' }],
    gives: [() => useMaterialdriverStore().getMaterialCarLocation.lon, expect.any(Number)],
  },
  {
    name: 'leaves it to the caller when a material truck is lost',
    act: () =>
      useMaterialdriverStore().fetchMaterialCarLocation({
        carPlateNumber: '浙A3K581',
        isShowTips: false,
      }),
    expectedRequest: ['GET base/api/v1/car-last-gnss-info', { vehicleNo: '浙A3K581' }],
    refused: ['GPS data not found', undefined],
  },
  {
    name: 'tells what the parties found at a waybill',
    act: () =>
      useReconciliationStore().fetchTaskDetailInfo({
        data: { type: 'ptdct_customer', prdTaskDetailSid: 'waybill0001' },
      }),
    expectedRequest: [
      `POST ${pqe}/SvcKROQueryPrdTaskDetailInfo/`,
      { ...ofPlant, type: 'ptdct_customer', prdTaskDetailSid: 'waybill0001' },
    ],
    gives: [() => useReconciliationStore().getTaskDetailInfo?.code, 'OK'],
    refused: ['out of order', undefined],
  },
]

const relation = { relationResourceId: 'waybill0001', relationResourceType: 'prd_task_detail' } as const

const codeActions: StoreActionCase[] = [
  {
    name: 'gives a waybill its code',
    act: () => useQrcodeStore().createQrcode({ data: relation }),
    expectedRequest: ['POST base/api/v1/QRCode/find-and-create', relation],
    gives: [() => useQrcodeStore().getQrcodeInfo, expect.objectContaining(relation)],
  },
]

describe('waybills', () => testStoreActions(server, 'driver', waybillActions))
describe('trucks', () => testStoreActions(server, 'driver', carActions))
describe('auxiliary bills', () => testStoreActions(server, 'driver', auxiliaryActions))
describe('material', () => testStoreActions(server, 'material', materialActions))
describe('codes', () => testStoreActions(server, 'driver', codeActions))
