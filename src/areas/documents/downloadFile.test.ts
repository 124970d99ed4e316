import { beforeEach, expect, it } from 'vitest'
import type { PhoneState } from '@/platform/simulated/phone'
import { useAppStore } from '@/store/modules/app'
import { useLoginStore } from '@/store/modules/login'
import { leaveScreen } from '@/store/requests/context'
import { usePhone } from '@/testing/phone'
import { useTestStore } from '@/testing/testStore'
import { funcDownloadFile } from './downloadFile'

useTestStore()
const document = { fileURL: 'https://files.example/对账单.pdf', fileName: 'C30/35.pdf' }

beforeEach(() => {
  useLoginStore().setLoginSuccess({ value: { token: 't', expire: '', accountOID: 'A7' } })
})

it.each<[string, Partial<PhoneState>, string, string[]]>([
  ['on Android', {}, '文件[C30/35.pdf] 下载完成。', ['externalData/DownloadFiles/A7/C30_35.pdf']],
  ['on iOS', { platform: 'iOS' }, '文件[C30/35.pdf] 下载完成。', ['documents/DownloadFiles/A7/C30_35.pdf']],
  ['if the connection is lost', { downloadBreaksAt: 0.4 }, '文件[C30/35.pdf] 下载失败，请稍后再试。', []],
  [
    'if the permission is denied',
    { permissions: { storageWriting: 'refused', phoneState: 'refused', camera: 'refused' } },
    '文档操作权限申请失败，当前文件不能预览',
    [],
  ],
])('shows the result of saving a document %s', async (_condition, settings, text, saved) => {
  const phone = usePhone({ fetch: async () => new Response('pdf'), ...settings })
  await funcDownloadFile(true, document)
  expect([...phone.state.files].filter(([, content]) => content).map(([path]) => path)).toEqual(saved)
  expect(useAppStore().getSnackBar.text).toBe(text)
  const opened = phone.calls.filter(({ method }) => /openWith|inSystemBrowser/.test(method))
  expect(opened).toHaveLength(saved.length)
})

it('opens no other app if the user has left the screen during the download', async () => {
  const phone = usePhone({
    async fetch() {
      leaveScreen()
      return new Response('pdf')
    },
  })
  await funcDownloadFile(true, document)
  expect(useAppStore().getSnackBar.text).toBe('文件[C30/35.pdf] 下载完成。')
  expect(phone.calls.map(({ method }) => method)).not.toContain('files.openWith')
})
