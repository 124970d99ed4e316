import axios from 'axios'
import { expect, onTestFinished, test, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { signInAs, useTestStore } from '@/testing/testStore'
import { testStoreActions } from '@/testing/storeActions'
import { useBossStore } from './boss'

const server = useLocalServer({ now: '2024-05-20T14:30:00+08:00' })
useTestStore()

const cementQuery = { materialType: '1', timeLimit: 'thisYear' }

testStoreActions(server, 'boss', [
  {
    name: 'fetches the purchase count',
    run: () => useBossStore().fetchBossPerchageCount({ data: cementQuery }),
    expectedRequest: ['GET boss/api/v1/app/purchase-count', cementQuery],
    expectedState: [() => useBossStore().getBossPurchaseCount?.payable?.length, 5],
  },
  {
    name: 'fetches suppliers without the query',
    run: () => useBossStore().fetchSuppliers({ data: cementQuery }),
    expectedRequest: ['GET boss/api/v1/suppliers'],
    expectedState: [() => Boolean(useBossStore().getSuppliers?.length), true],
  },
])

test('concurrent requests return their own responses, and the store keeps the last one to arrive', async () => {
  await signInAs('boss', server)
  const boss = useBossStore()
  server.fail({ path: '/boss/api/v1/app/area-info', delay: 50, times: 1 })
  const [cement, ash] = await Promise.all(
    ['1', '3'].map((materialType) => boss.fetchBossAreaInfo({ data: { materialType } })),
  )
  expect(cement).not.toEqual(ash)
  expect(boss.getBossAreaInfo).toEqual(cement)
})

test('a statistics request times out only after three minutes', async () => {
  await signInAs('boss', server)
  const path = '/boss/api/v1/app/area-info'
  server.fail({ path, blocked: true })
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
  onTestFinished(() => void vi.useRealTimers())
  const failure = expect(useBossStore().fetchBossAreaInfo({})).rejects.toThrow('timeout')
  const onTimeout = vi.fn()
  void failure.then(onTimeout)
  await vi.advanceTimersByTimeAsync(170_000)
  expect(onTimeout).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(10_000)
  await failure
})

test('a plain-text response is an error, not an empty result', async () => {
  await signInAs('boss', server)
  const mock = vi.spyOn(axios, 'request').mockResolvedValue({ data: 'service is starting' })
  onTestFinished(() => mock.mockRestore())
  await expect(useBossStore().fetchBossAreaInfo({})).rejects.toThrow('response without data')
})

test('null in a response becomes undefined, and a response without data becomes an empty list', async () => {
  await signInAs('boss', server)
  const path = '/boss/api/v1/contract-qty'
  server.fail({ path, status: 200, data: { thisYear: null, lastYear: [3, null, 5] } })
  expect(await useBossStore().fetchBossContractQty({})).toEqual({ lastYear: [3, undefined, 5] })
  server.fail({ path, status: 200 })
  expect(await useBossStore().fetchBossContractQty({})).toEqual([])
})
