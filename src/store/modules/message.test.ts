import { beforeEach, expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { signInAs, useTestStore } from '@/testing/testStore'
import { useAppStore } from './app'
import { useMessageStore } from './message'

const server = useLocalServer()
const opened = useTestStore()

let id: string
beforeEach(async () => {
  id = (await signInAs('driver', server)).id
})

const page = (skip: number, limit: number) => ({ id, data: { sort: '-createTime', skip, limit } })

it('appends the next page of system messages, even after the list was cleared', async () => {
  const message = useMessageStore()
  const first = await message.fetchMsgForRefresh(page(0, 2))
  await message.fetchMsgByFilter(page(2, 2))
  expect(first.data).toHaveLength(2)
  expect([message.getMessages?.length, message.getMsgTotal]).toEqual([3, 3])

  message.clearMessages()
  expect([message.getMessages, message.getMsgTotal]).toEqual([undefined, undefined])
  await message.fetchMsgByFilter(page(2, 2))
  expect([message.getMessages?.length, message.getMsgTotal]).toEqual([1, 3])
})

it('updates a processed message in every list except the subscriptions, and rejects processing it twice', async () => {
  const message = useMessageStore()
  await message.fetchMsgForRefresh(page(0, 10))
  await message.fetchHistoryForRefresh(page(0, 1000))
  await message.fetchSubscripionForRefresh(page(0, 1000))
  const taskMsgID = message.getMessages?.[0]?.taskMsgID ?? ''
  const states = () =>
    [message.getMessages, message.getHistoryMsg, message.getSubscriptions].map(
      (list) => list?.find((row) => row.taskMsgID === taskMsgID)?.state,
    )
  expect(states()).toEqual(['ptms_new', 'ptms_new', 'ptms_new'])

  await message.processMsg({ id: taskMsgID })
  expect(states()).toEqual(['ptms_processed', 'ptms_processed', 'ptms_new'])

  await expect(message.processMsg({ id: taskMsgID })).rejects.toThrow()
  expect(useAppStore().snackbar.text).toBe('反馈已经被处理')
})

it('sends a report, lists it and withdraws it', async () => {
  const message = useMessageStore()
  await message.sendMsg({ data: { type: 'report_mixing_car_breakdown', title: '故障', body: '爆胎', carID: 'c1' } })
  await message.fetchReportsForRefresh(page(0, 10))
  const [report] = message.getReports
  expect(report).toMatchObject({ category: 'ptmcr_report', body: '爆胎', carID: 'c1', state: 'ptms_new' })

  await message.cancelReport({ id: report?.taskMsgID, data: { processRemark: '' } })
  expect(message.getReports[0]?.state).toBe('ptms_cancelled')
  const reply = await message.refreshMessageByOID({ id: report?.taskMsgID })
  expect(reply.data).toEqual(message.getMessageInfo)
})

it('counts unread messages, and hides network errors from the user', async () => {
  const message = useMessageStore()
  const count = () => message.fetchMsgForBadge({ id, data: { limit: 1, filter: { state: ['ptms_new'] } } })
  await message.batchProcessMsg({ id })
  await count()
  expect(message.getMessageUnreadNum).toBe(0)

  server.fail({ path: '/ibase', lost: true })
  await expect(count()).rejects.toThrow('Network Error')
  expect([useAppStore().snackbar.visible, opened]).toEqual([false, []])
})
