import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { registerEvents } from '@/flow/engine'
import { StepRegistry } from '@/flow/stepRegistry'
import { useAppStore } from '@/store/modules/app'
import { signInAs, useTestStore } from '@/testing/testStore'
import { useReport } from './useReport'

const server = useLocalServer()
useTestStore()

it('allows the same report again if its pictures failed to upload, but only together with them', async () => {
  registerEvents(StepRegistry)
  await signInAs('driver', server)
  const { send } = useReport('lastReportForWaybill', { minutes: 20, times: 3, noRepeat: true })
  const files = [1, 2].map((number) => `data:image/jpeg;base64,${btoa(`photo ${number}`)}`)
  const report = async () => [
    (await send({ id: 'w1', message: { category: 'ptmcr_report', body: '轮胎炸了。' }, files })).isSent,
    useAppStore().getSnackBar.text,
  ]

  server.fail({ path: '/base/api/v1/fs/upload', status: 500, times: 4 })
  expect((await report())[0]).toBe(true)
  await expect.poll(() => document.querySelector('.van-dialog')?.textContent).toContain('但附件未能上传')
  expect(await report()).toEqual([false, '未能解析的错误'])
  expect(await report()).toEqual([true, '消息发送成功'])
  expect(await report()).toEqual([false, '与上一条回报内容重复'])
  const reports = server.world.messages.rows.filter(({ category }) => category === 'ptmcr_report')
  const sent = reports.filter(({ body }) => body === '轮胎炸了。')
  expect(sent).toMatchObject([{ attachments: [] }, { attachments: [{}, {}] }])
})
