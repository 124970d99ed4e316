import axios from 'axios'
import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { useWaybillStore } from '@/store/modules/waybill'
import { signInAs, useTestStore } from '@/testing/testStore'
import { findWaybill } from './findWaybill'

const server = useLocalServer()
useTestStore()

it('finds a waybill only by its full number, and does not change the list in the store', async () => {
  await signInAs('scheduler', server)
  const waybills = useWaybillStore()
  const [, , waybill] = (await waybills.fetchWaybills({ data: { limit: 10 } })).data
  if (!waybill) throw new Error('no waybills')
  const listBefore = [...waybills.getAllWaybill]

  expect(await findWaybill(waybill.taskDetailNo)).toMatchObject({ taskDetailID: waybill.taskDetailID })
  expect(await findWaybill(`${waybill.taskDetailNo}0`)).toBe('货单号不存在')
  expect(waybills.getAllWaybill).toEqual(listBefore)

  // Simulates a service that also finds waybills by the beginning of their number.
  axios.defaults.adapter = async (config) => {
    const data = { data: [waybill] }
    return { data, status: 200, statusText: 'OK', headers: {}, config }
  }
  expect(await findWaybill(waybill.taskDetailNo.slice(0, -1))).toBe('请输入完整货单号')
})
