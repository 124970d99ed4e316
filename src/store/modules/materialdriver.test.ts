import { beforeEach, expect, it } from 'vitest'
import { demoMobileNo } from '@devserver/accounts'
import { useLocalServer } from '@devserver/testing'
import { signInAs, useTestStore } from '@/testing/testStore'
import type { MaterialReceiptBody } from '../records/materialReceipt'
import { useAppStore } from './app'
import { useMaterialdriverStore } from './materialdriver'

const server = useLocalServer({ now: '2024-05-20T14:30:00+08:00' })
useTestStore()

const getSnackbarText = () => {
  const { visible, text } = useAppStore().getSnackBar
  return visible ? text : undefined
}

const ticket: MaterialReceiptBody = {
  batchNumber: 'PC1',
  deliveryNo: 'FH1',
  carSid: 'truck1',
  driver: demoMobileNo('materialDriver'),
  deliveryTime: 0,
  materialSid: 'material1',
  supplierVendorSid: '',
  transportationVendorSid: '',
  grossWeight: 45_000,
  tareWeight: 15_000,
  netWeight: 30_000,
  distance: 38,
  estimatedArrivalTime: 0,
  receipt: '',
  remark: '',
}

let driverMobile: string
beforeEach(async () => {
  driverMobile = (await signInAs('materialDriver', server)).mobileNo
})

it('creates a delivery, moves it to the queue, and rejects actions that its state does not allow', async () => {
  const store = useMaterialdriverStore()
  await store.createMaterialReceipts({ data: ticket })
  await store.fetchMaterialReceiptsForDriver({ data: { driverMobile, state: ['mrs_signing', 'mrs_waiting'] } })
  const sid = store.getMaterialReceiptsForDriver.find(({ deliveryNo }) => deliveryNo === 'FH1')?.sid ?? ''
  // The service has its own names for the states.
  Object.assign(server.world.receipts.find(sid) ?? {}, { stateContent: '待门卫审核' })
  await store.fetchMaterialReceiptBySid({ data: { sid } })
  const serviceState = { state: 'mrs_signing', stateContent: '待门卫审核' }
  expect(store.getMaterialReceiptBySid.receipt).toMatchObject({ batchNumber: 'PC1', ...serviceState })
  expect(store.getMaterialReceiptsForDriver).toContainEqual(store.getMaterialReceiptBySid.receipt)

  await store.modifyMaterialReceiptState({ data: { sid, state: 'mrs_waiting' } })
  await store.fetchDriverQueue()
  expect(store.getDriverQueue.driverQueue).toContainEqual(expect.objectContaining({ driverName: '赵根生' }))
  await expect(store.cancelMaterialReceipt({ data: { sid } })).rejects.toThrow()
  expect(getSnackbarText()).toBe('货单当前状态不允许该操作')
})

it('appends the next page of receipts, and keeps the list if a request is rejected', async () => {
  const store = useMaterialdriverStore()
  await store.fetchMaterialReceipts({ data: { pageNum: 0, pageSize: 10 } })
  await store.appendMaterialReceipts({ data: { pageNum: 1, pageSize: 10 } })
  const sids = new Set(store.getAllMaterialReceipts.map(({ sid }) => sid))
  expect([sids.size, store.getMaterialReceiptsTotal]).toEqual([20, server.world.receipts.rows.length])

  const otherTenant = { data: { pageNum: 0, appCode: 'plant0002' } }
  await expect(store.fetchMaterialReceipts(otherTenant)).rejects.toThrow('无权访问当前厂家')
  expect([store.getAllMaterialReceipts.length, getSnackbarText()]).toEqual([20, '无权访问当前厂家'])
})

it('clears the previous receipt if the next one cannot be loaded', async () => {
  const store = useMaterialdriverStore()
  const open = () => store.fetchMaterialReceiptBySid({ data: { sid: 'receipt0001' } })
  expect(await open()).toEqual(store.getMaterialReceiptBySid.receipt)
  server.fail({ path: '/vantix', status: 502, times: 2 })
  await expect(store.fetchMaterialReceiptBySid({ data: { sid: 'receipt0002' } })).rejects.toThrow()
  expect([store.getMaterialReceiptBySid, getSnackbarText()]).toEqual([{}, undefined])

  await open()
  await expect(store.fetchMaterialReceiptBySid({ data: { sid: 'gone' } })).rejects.toThrow()
  expect([store.getMaterialReceiptBySid, getSnackbarText()]).toEqual([{}, '货单不存在'])
})
