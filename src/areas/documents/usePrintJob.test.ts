import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { defineComponent } from 'vue'
import { useLocalServer } from '@devserver/testing'
import { navigation } from '@/app/navigation'
import { useFileStore } from '@/store/modules/file'
import { signInAs, useTestStore } from '@/testing/testStore'
import { showAlert } from '@/ui/alert'
import type { RouteParams } from '@/store/screenParams'
import { usePrintJob } from './usePrintJob'

type PrintedDocument = RouteParams['pdfviewer']

vi.mock('@/ui/alert')
const server = useLocalServer()
useTestStore()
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

function openViewer(document: Partial<PrintedDocument>) {
  return mount(defineComponent({ setup: () => usePrintJob(document), render: () => null }))
}

/** Advances the timers, and waits for responses before and after. */
async function advance(milliseconds = 0): Promise<void> {
  await waitForResponses()
  await vi.advanceTimersByTimeAsync(milliseconds)
  await waitForResponses()
}

async function waitForResponses(): Promise<void> {
  for (let turn = 0; turn < 20; turn += 1) await flushPromises()
}

const countPolls = () => server.requests().filter(({ path }) => path === PROGRESS).length

it('polls every 3 seconds until the document is ready', async () => {
  const viewer = openViewer(ticket)
  await advance()
  expect([countPolls(), viewer.vm.url]).toEqual([1, ''])
  await advance(2900)
  expect(countPolls()).toBe(1)
  await advance(100)
  expect(viewer.vm.url).toMatch(/^http:.*\.pdf\?token=/)
  await advance(30_000)
  expect(countPolls()).toBe(2)
  expect(navigation.goBack).not.toHaveBeenCalled()
})

describe('shows an error and goes back', () => {
  const jobs = () => server.world.printJobs
  const changeUrl = () => jobs().rows.forEach((job) => (job.pdfUrl = 'javascript:alert(1)'))

  it.each<[string, Partial<PrintedDocument>, () => void, [string, string]]>([
    [
      'the order has no mix design',
      { type: 'task', taskID: 'gone' },
      vi.fn(),
      ['任务配比', '查看任务配比失败，可能没有任务配比'],
    ],
    [
      'the waybill has no ticket',
      { type: 'taskDetail', taskDetailID: 'gone' },
      vi.fn(),
      ['货单小票', '查看货单小票失败'],
    ],
    ['the print job no longer exists', ticket, () => jobs().clear(), ['文件预览', '打印任务不存在']],
    ['the URL of the document is invalid', ticket, changeUrl, ['文件预览', '文件地址无效']],
  ])('if %s', async (_condition, document, change, [title, message]) => {
    const viewer = openViewer(document)
    await advance()
    change()
    await advance(3000)
    expect(showAlert).toHaveBeenCalledExactlyOnceWith({ title, message, kind: 'error', closesAfter: 1500 })
    expect(navigation.goBack).toHaveBeenCalledTimes(1)
    expect(viewer.vm.url).toBe('')
  })
})

it('continues polling after failed requests', async () => {
  server.fail({ path: PROGRESS, status: 500, message: 'busy', times: 2 })
  const viewer = openViewer(ticket)
  for (let poll = 0; poll < 4; poll += 1) await advance(3000)
  expect([countPolls(), viewer.vm.url !== '']).toEqual([4, true])
})

it('stops polling and never goes back after the user has left the viewer', async () => {
  const viewer = openViewer({ type: 'task', taskID: 'gone' })
  viewer.unmount()
  await advance()
  const polling = openViewer(ticket)
  await advance()
  polling.unmount()
  await advance(10_000)
  expect(countPolls()).toBe(1)
  expect(navigation.goBack).not.toHaveBeenCalled()
  expect(showAlert).not.toHaveBeenCalled()

  useFileStore().updateFsToken({ value: { token: '' } })
  server.requests().length = 0
  openViewer(ticket).unmount()
  await advance()
  expect(server.requests().map(({ path }) => path)).toEqual(['/api/v1/auth/fstoken'])
})
