import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { analysisOf, sievesOf } from '@devserver/world/logic/samples'
import { signInAs, useTestStore } from '@/testing/testStore'
import type { RecipeBody } from '../records/recipe'
import { useAppStore } from './app'
import { useLabStore } from './lab'

const server = useLocalServer({ now: '2024-05-20T14:30:00+08:00' })
useTestStore()

it('a mix design can be changed only while disabled, and enabling it makes the order ready for supply', async () => {
  await signInAs('lab', server)
  const lab = useLabStore()
  const order = server.world.orders.rows.find(({ state }) => state === 'pts_progressing')
  if (!order) throw new Error('no order is ready')
  const read = async () => {
    const [mixingLine] = Object.values(await lab.fetchPrdTaskDetail({ data: { taskSid: order.taskID } }))
    if (!mixingLine?.ptp_concrete_production) throw new Error('no mix design')
    return mixingLine.ptp_concrete_production
  }
  const { taskProportionSid: sid, data: lines = [] } = await read()
  const body: RecipeBody = {
    taskProportionSid: sid,
    taskNo: order.taskNo,
    prpDetail: lines.map((line) => ({ ...line, useQuantityDesign: 7 })),
  }
  await expect(lab.savePrdTaskPrp({ data: body })).rejects.toThrow('配比已启用，不能修改')
  expect(useAppStore().getSnackBar).toMatchObject({ visible: true, text: '配比已启用，不能修改' })

  await lab.updatePrdTaskState({ data: { sid, state: 'ptps_disabled' } })
  await lab.savePrdTaskPrp({ data: body })
  expect(await read()).toMatchObject({ stateName: '未启用', data: lines.map(() => ({ useQuantityDesign: 7 })) })
  expect(order.prdTaskProportion).toContainEqual({ type: 'ptp_concrete_production', state: 'ptps_disabled' })

  order.state = 'pts_proportioning'
  await lab.updatePrdTaskState({ data: { sid, state: 'ptps_enabled' } })
  expect(order.state).toBe('pts_progressing')
})

it('a deletion without a response succeeds if the picture is gone, and updates the sieve totals', async () => {
  await signInAs('lab', server)
  const sample = server.world.samples.rows.find(({ records }) => records.length === 3)
  if (!sample) throw new Error('no sample has three pictures')
  server.fail({ path: '/learn/api/v1/learning/pic/record', status: 504, processed: true })
  const { data } = await useLabStore().deleteLearingPicRecord({ id: sample.records[0]?.id, data: sample })
  expect(sample.records).toHaveLength(2)
  expect(data?.screenResultAll).toEqual(sievesOf(analysisOf(sample)))
})

it('if pictures have no ids, only a "not found" error proves that one was deleted', async () => {
  await signInAs('lab', server)
  const sample = server.world.samples.rows.find(({ records }) => records.length === 3)
  if (!sample) throw new Error('no sample has three pictures')
  const [first, ...others] = sample.records
  const remove = () => useLabStore().deleteLearingPicRecord({ id: first?.id, data: sample })
  const data = others.map((record) => ({ ...record, id: undefined }))
  server.fail({ path: '/learn/api/v1/learning/pic/batch', status: 200, data })
  server.fail({ path: '/learn/api/v1/learning/pic/record', status: 504, processed: true, times: 1 })
  await expect(remove()).rejects.toThrow()
  expect((await remove()).data?.screenResultAll).toEqual(sievesOf(analysisOf(sample)))
})
