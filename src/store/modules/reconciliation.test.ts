import { createPinia, setActivePinia } from 'pinia'
import { expect, it, onTestFinished, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { signInAs, useTestStore } from '@/testing/testStore'
import type { WaybillCheck } from '../records/waybill'
import { useAppStore } from './app'
import { useReconciliationStore } from './reconciliation'

const server = useLocalServer()
useTestStore()

it("saves a customer's check of a waybill, and shows an error if the waybill does not exist", async () => {
  const { mobileNo } = await signInAs('customer', server)
  const store = useReconciliationStore()
  const check: WaybillCheck = {
    type: 'ptdct_customer',
    checkState: 'ptdccs_abnormal',
    checkUserMobile: mobileNo,
    actualSignVolume: 9,
    prdTaskDetailSid: 'waybill0001',
    reason: '少一方',
  }
  await store.createTaskDetail({ data: check })
  const { prdTaskDetailSid } = check
  const reply = await store.fetchTaskDetailInfo({ data: { type: 'ptdct_customer', prdTaskDetailSid } })
  expect(store.getTaskDetailInfo).toEqual(reply)
  expect(reply.datas?.data?.data?.ptdct_customer).toMatchObject({ actualSignVolume: 9, reason: '少一方' })

  await expect(store.createTaskDetail({ data: { ...check, prdTaskDetailSid: '' } })).rejects.toThrow()
  expect(useAppStore().getSnackBar).toMatchObject({ visible: true, color: 'error', text: '货单不存在' })
})

it('keeps the reconciled waybills for the day if the app restarts, and drops them on the next day', () => {
  vi.useFakeTimers({ now: new Date('2024-05-20T23:50:00'), toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  const restart = () => {
    setActivePinia(createPinia())
    return useReconciliationStore()
  }
  for (const id of ['a', 'b', 'a']) restart().addWaybillReconciliationID(id)
  const store = restart()
  expect(store.getWaybillReconciliationIDs).toEqual(['a', 'b'])

  vi.setSystemTime(new Date('2024-05-21T07:00:00'))
  expect(restart().getWaybillReconciliationIDs).toEqual([])
  store.addWaybillReconciliationID('c')
  expect(store.getWaybillReconciliationIDs).toEqual(['c'])
})
