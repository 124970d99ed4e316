import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { defineComponent } from 'vue'
import { useLocalServer } from '@devserver/testing'
import { navigation } from '@/app/navigation'
import { useFileStore } from '@/store/modules/file'
import { signInAs, useShell } from '@/testing/shell'
import { showAlert } from '@/ui/alert'
import type { RouteParams } from '@/store/screenParams'
import { usePrintJob } from './usePrintJob'

type PrintedDocument = RouteParams['pdfviewer']

vi.mock('@/ui/alert')
const server = useLocalServer()
useShell()
const PROGRESS = '/gateway/print/report/progress'
const ticket: Partial<PrintedDocument> = { type: 'taskDetail', pageName: 'HD1', taskDetailID: 'waybill0001' }

beforeEach(async () => {
  vi.clearAllMocks()
  navigation.goBack = vi.fn()
  await signInAs('customer', server)
  await useFileStore().fetchFsToken()
  server.requests().length = 0
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
  return () => void vi.useRealTimers()
})

function view(document: Partial<PrintedDocument>) {
  return mount(defineComponent({ setup: () => usePrintJob(document), render: () => null }))
}

/** Advances the timers, and waits for responses before and after. */
async function pass(milliseconds = 0): Promise<void> {
  await answered()
  await vi.advanceTimersByTimeAsync(milliseconds)
  await answered()
}

async function answered(): Promise<void> {
  for (let turn = 0; turn < 20; turn += 1) await flushPromises()
}

const questions = () => server.requests().filter(({ path }) => path === PROGRESS).length

it('polls every 3 seconds until the document is ready', async () => {
  const viewer = view(ticket)
  await pass()
  expect([questions(), viewer.vm.address]).toEqual([1, ''])
  await pass(2900)
  expect(questions()).toBe(1)
  await pass(100)
  expect(viewer.vm.address).toMatch(/^http:.*\.pdf\?token=/)
  await pass(30_000)
  expect(questions()).toBe(2)
  expect(navigation.goBack).not.toHaveBeenCalled()
})

describe('shows an error and goes back', () => {
  const jobs = () => server.world.printJobs
  const changeAddress = () => jobs().rows.forEach((job) => (job.pdfUrl = 'javascript:alert(1)'))

  it.each<[string, Partial<PrintedDocument>, () => void, [string, string]]>([
    ['no mix design', { type: 'task', taskID: 'gone' }, vi.fn(), ['任务配比', '查看任务配比失败，可能没有任务配比']],
    ['no ticket', { type: 'taskDetail', taskDetailID: 'gone' }, vi.fn(), ['货单小票', '查看货单小票失败']],
    ['a failed job', ticket, () => jobs().clear(), ['文件预览', '打印任务不存在']],
    ['an address that is none of a document', ticket, changeAddress, ['文件预览', '文件地址无效']],
  ])('in the case of %s', async (_what, document, change, [title, message]) => {
    const viewer = view(document)
    await pass()
    change()
    await pass(3000)
    expect(showAlert).toHaveBeenCalledExactlyOnceWith({ title, message, kind: 'error', closesAfter: 1500 })
    expect(navigation.goBack).toHaveBeenCalledTimes(1)
    expect(viewer.vm.address).toBe('')
  })
})

it('continues polling after failed requests', async () => {
  server.fail({ path: PROGRESS, status: 500, message: 'busy', times: 2 })
  const viewer = view(ticket)
  for (let question = 0; question < 4; question += 1) await pass(3000)
  expect([questions(), viewer.vm.address !== '']).toEqual([4, true])
})

it('stops polling and never goes back after the user has left the viewer', async () => {
  const viewer = view({ type: 'task', taskID: 'gone' })
  viewer.unmount()
  await pass()
  const polling = view(ticket)
  await pass()
  polling.unmount()
  await pass(10_000)
  expect(questions()).toBe(1)
  expect(navigation.goBack).not.toHaveBeenCalled()
  expect(showAlert).not.toHaveBeenCalled()

  useFileStore().updateFsToken({ value: { token: '' } })
  server.requests().length = 0
  view(ticket).unmount()
  await pass()
  expect(server.requests().map(({ path }) => path)).toEqual(['/api/v1/auth/fstoken'])
})
