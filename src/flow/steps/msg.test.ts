import { beforeEach, expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { AppBus } from '@/store/appBus'
import { useAppStore } from '@/store/modules/app'
import { toAttachments } from '@/store/modules/file'
import { signInAs, useTestStore } from '@/testing/testStore'
import { LocalStore } from '@/util/localStore'
import { registerEvents } from '../engine'
import { FlowTable } from '../flowTable'
import { StepRegistry } from '../stepRegistry'
import { runFlow } from '../runFlow'

useTestStore()
const server = useLocalServer()

beforeEach(async () => {
  registerEvents(StepRegistry)
  await signInAs('driver', server)
  await AppBus.vm.fetchFsToken({ authorization: { Authorization: `Bearer ${AppBus.vm.getUserToken()}` } })
})

const photo = `data:image/jpeg;base64,${btoa('photo')}`
const video = `data:video/mp4;base64,${btoa('video')}`

const reports = () => server.world.messages.rows.filter(({ category }) => category === 'ptmcr_report')

/** Sends a report as its form does: the uploaded files become the message's attachments. */
async function sendReport(files: string[]) {
  await runFlow(FlowTable.common.sendReportWithImages, {
    putFSList: () => ({ files }),
    sendReport: ({ resList }) => ({
      mCreateMsgBody: () => ({ type: 'report_apply_pause', attachments: toAttachments(resList) }),
    }),
  })
  return { sent: reports().at(-1), text: useAppStore().getSnackBar.text }
}

it('sends a report with its pictures and videos in their order', async () => {
  const { sent, text } = await sendReport([video, photo, photo])
  expect(sent?.attachments).toMatchObject([{ name: 'video.mp4' }, { name: 'image.jpg' }, { name: 'image.jpg' }])
  expect(new TextDecoder().decode(server.world.files.rows.at(-3)?.bytes)).toBe('video')
  expect(text).toBe('消息发送成功')
})

it('sends a report without attachments if their upload failed, and tells the user', async () => {
  server.fail({ path: '/base/api/v1/fs/upload', status: 500 })
  const { sent } = await sendReport([photo])
  expect(sent).toMatchObject({ type: 'report_apply_pause', attachments: [] })
  await expect.poll(() => document.querySelector('.van-dialog')?.textContent).toContain('但附件未能上传')

  expect((await sendReport([])).text).toBe('消息发送成功')
})

it('accepts only one surplus report per waybill', async () => {
  const sendSurplus = async (subtaskID: string) => {
    const before = reports().length
    const { stoppedAt } = await runFlow(FlowTable.common.sendReportReturn, {
      sendReportReturn: () => ({ mCreateMsgBody: () => ({ subtaskID }) }),
    })
    return [!stoppedAt, reports().length - before]
  }
  expect(await sendSurplus('W1')).toEqual([true, 1])
  expect(await sendSurplus('W1')).toEqual([false, 0])
  expect(useAppStore().getSnackBar.text).toBe('同一货单剩退只允许报告一次')
  expect(await sendSurplus('W2')).toEqual([true, 1])
  // The first entry of a stored list is always empty.
  expect(JSON.parse(LocalStore.get('lastReportReturn') ?? '')).toMatchObject([
    { count: 0 },
    { taskDetailID: 'W1', count: 1 },
    { taskDetailID: 'W2', count: 1 },
  ])
})

it('tells the screen whether a report could be withdrawn', async () => {
  await sendReport([])
  const id = server.world.messages.rows.at(-1)?.taskMsgID ?? ''
  const withdraw = async () => {
    const { results } = await runFlow(FlowTable.common.cancelReport, { cancelReport: () => ({ id }) })
    return results.isHandleResult
  }
  expect(await withdraw()).toBe(true)
  expect(await withdraw()).toBe(false)
})
